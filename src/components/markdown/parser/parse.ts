import type {Token} from 'markdown-it';

import {splitPlainText} from './plain_text';
import {fencedCode, imageSizeOf, tokenize} from './tokens';
import {isParent, textNode, type MdDocument, type MdNode, type ParentNode} from './tree';

/** The depth is limited because the tree is walked recursively. Deeper formatting is dropped, its text stays. */
const MAX_DEPTH = 64;

type ParseOptions = {minimumHashtagLength?: number};

/** Reads CommonMark with tables, strike-through, bare addresses, sized images, formulas, mentions and emoji. */
export function parseMarkdown(text: string, {minimumHashtagLength = 3}: ParseOptions = {}): MdDocument {
  const document: MdDocument = {type: 'document', children: []};
  const open: ParentNode[] = [document];
  let link: Token | undefined;

  const textNodes = (content: string) => {
    if (link?.info === 'auto') {
      return [textNode(content)];
    }
    return splitPlainText(content, {minimumHashtagLength, isLinkLabel: link !== undefined});
  };

  const add = (token: Token) => {
    const parent = open[open.length - 1];
    if (token.type === 'link_open' || token.type === 'link_close') {
      link = token.nesting === 1 ? token : undefined;
    }

    if (token.nesting === -1) {
      open.pop();
    } else if (token.nesting === 1) {
      const node = open.length > MAX_DEPTH ? undefined : containerOf(token);
      if (node) {
        parent.children.push(node);
      }
      // If a token has no node of its own, its content goes to the parent.
      open.push(node ?? parent);
      noteLayout(token, open);
    } else if (token.type === 'inline') {
      token.children?.forEach(add);
    } else if (token.type === 'text') {
      textNodes(token.content).forEach((node) => parent.children.push(node));
    } else {
      parent.children.push(leafOf(token));
    }
  };

  tokenize(text).forEach(add);
  if (text.trim() && !isVisible(document)) {
    // Somebody who answers "+" or "#" wants just that to be seen, and no empty list or heading.
    document.children = [{type: 'paragraph', children: [textNode(text.trim())]}];
  }
  return document;
}

function isVisible(node: MdNode): boolean {
  return isParent(node) ? node.children.some(isVisible) : node.type !== 'codeBlock' || node.literal !== '';
}

function containerOf(token: Token): ParentNode | undefined {
  const children: MdNode[] = [];
  switch (token.type) {
    case 'paragraph_open':
      return {type: 'paragraph', children};
    case 'heading_open':
      return {type: 'heading', level: Number(token.tag.slice(1)), children};
    case 'blockquote_open':
      return {type: 'blockQuote', children};
    case 'bullet_list_open':
    case 'ordered_list_open':
      return {
        type: 'list',
        ordered: token.tag === 'ol',
        start: Number(token.attrGet('start') ?? 1),
        tight: true,
        children,
      };
    case 'list_item_open':
      return {type: 'item', children};
    case 'table_open':
      return {type: 'table', numColumns: 0, children};
    case 'tr_open':
      return {type: 'table_row', children};
    case 'th_open':
    case 'td_open':
      return {type: 'table_cell', align: attributeOf(token, 'style').split(':').at(1), children};
    case 'em_open':
      return {type: 'emph', children};
    case 'strong_open':
      return {type: 'strong', children};
    case 's_open':
      return {type: 'del', children};
    case 'link_open':
      // To a browser, "www.site.example" would be a page of the chat's own host.
      return {type: 'link', href: attributeOf(token, 'href').replace(/^www\./i, 'http://$&'), children};
    default:
      return undefined;
  }
}

/** Only the content tells whether a list is tight and how many columns a table has. */
function noteLayout(token: Token, open: ParentNode[]) {
  const grandparent = open.at(-3);
  if (grandparent?.type === 'list' && token.type === 'paragraph_open' && !token.hidden) {
    grandparent.tight = false;
  } else if (grandparent?.type === 'table' && token.type === 'th_open') {
    grandparent.numColumns++;
  }
}

function leafOf(token: Token): MdNode {
  switch (token.type) {
    case 'softbreak':
      return {type: 'softBreak'};
    case 'hardbreak':
      return {type: 'hardBreak'};
    case 'code_inline':
      return {type: 'code', literal: token.content};
    case 'code_block':
      return {type: 'codeBlock', literal: token.content, language: ''};
    case 'fence':
      return {type: 'codeBlock', ...fencedCode(token)};
    case 'hr':
      return {type: 'thematicBreak'};
    case 'html_block':
      return {type: 'htmlBlock', literal: token.content.trimEnd()};
    case 'html_inline':
      return {type: 'htmlInline', literal: token.content};
    case 'image':
      return {type: 'image', src: attributeOf(token, 'src'), alt: plainTextOf(token), size: imageSizeOf(token)};
    case 'latex_inline':
      return {type: 'latexInline', latexCode: token.content};
    case 'cut':
      return {type: 'maxNodesWarning'};
    default:
      // An escaped character or entity. It gets its own node, so that it cannot begin a mention or emoji.
      return textNode(token.content);
  }
}

function attributeOf(token: Token, name: string): string {
  return String(token.attrGet(name) ?? '');
}

function plainTextOf(token: Token): string {
  return token.children?.map(plainTextOf).join('') ?? token.content;
}
