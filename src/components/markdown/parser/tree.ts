type Parent = {children: MdNode[]};
type Literal = {literal: string};

export type ImageSize = {width?: number; height?: number};
export type InlineEntity = {entityType: 'POST' | 'CHANNEL'; entityId: string; linkUrl: string};
export type Highlight = 'mention_highlight' | 'highlight_without_notification' | 'search_highlight';

/** Every kind of node of our markdown, with what it holds. */
export type NodeAttributes = {
  document: Parent;

  paragraph: Parent;
  heading: Parent & {level: number};
  codeBlock: Literal & {language: string};
  blockQuote: Parent;
  list: Parent & {ordered: boolean; start: number; tight: boolean};
  item: Parent & {index?: number; isTask?: boolean};
  thematicBreak: object;
  htmlBlock: Literal;
  table: Parent & {numColumns: number};
  table_row: Parent;
  table_cell: Parent & {align?: string};
  /** Stands where a text is cut off for its size or depth. Nothing after it is drawn. */
  maxNodesWarning: object;

  text: Literal;
  emph: Parent;
  strong: Parent;
  del: Parent;
  code: Literal;
  link: Parent & {href: string};
  image: {src: string; alt: string; size?: ImageSize; linkDestination?: string};
  at_mention: {mentionName: string};
  channelLink: {channelName: string};
  hashtag: {hashtag: string};
  emoji: Literal & {emojiName: string};
  latexInline: {latexCode: string};
  htmlInline: Literal;
  hardBreak: object;
  softBreak: object;

  // The transforms add these.
  mention_highlight: Parent;
  highlight_without_notification: Parent;
  search_highlight: Parent;
  checkbox: {isChecked: boolean};
  inline_entity_link: InlineEntity;
  edited_indicator: object;
};

export type NodeType = keyof NodeAttributes;
export type MdNode<Type extends NodeType = NodeType> = {[T in Type]: {type: T} & NodeAttributes[T]}[Type];
export type ParentNode = Extract<MdNode, Parent>;
export type MdDocument = MdNode<'document'>;

export function textNode(literal: string): MdNode<'text'> {
  return {type: 'text', literal};
}

export function isParent(node: MdNode): node is ParentNode {
  return 'children' in node;
}

/** Visits the root and all parents below it, each before its children. Answer false to stay out of a node. */
export function forEachParent(root: ParentNode, visit: (node: ParentNode) => boolean | void): void {
  if (visit(root) !== false) {
    for (const child of root.children) {
      if (isParent(child)) {
        forEachParent(child, visit);
      }
    }
  }
}

/** Puts what `replace` gives in the place of a node, without looking into it. Answer nothing to keep the node. */
export function replaceNodes(root: ParentNode, replace: (node: MdNode) => MdNode[] | undefined): void {
  const replacements = root.children.map((child) => {
    const replacement = replace(child);
    if (!replacement && isParent(child)) {
      replaceNodes(child, replace);
    }
    return replacement;
  });
  // Most lists stay as they are.
  if (replacements.some(Boolean)) {
    root.children = root.children.flatMap((child, index) => replacements[index] ?? child);
  }
}
