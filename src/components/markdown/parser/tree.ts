type Parent = {children: MdNode[]};
type Literal = {literal: string};

export type ImageSize = {width?: number; height?: number};
export type InlineEntity = {entityType: 'POST' | 'CHANNEL'; entityId: string; linkUrl: string};
export type Highlight = 'mention_highlight' | 'highlight_without_notification' | 'search_highlight';

/** Every kind of node in our markdown tree, with its attributes. */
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
  /** Marks where a text was cut because it is too long or too deep. Nothing after it is drawn. */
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

  // These are added by the transforms, not by the parser.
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

/** Visits the root and all parents below it, each before its children. `visit` returns false to skip the children. */
export function forEachParent(root: ParentNode, visit: (node: ParentNode) => boolean | void): void {
  if (visit(root) !== false) {
    for (const child of root.children) {
      if (isParent(child)) {
        forEachParent(child, visit);
      }
    }
  }
}

/** Replaces each node for which `replace` returns other nodes. The replacements are not searched again. */
export function replaceNodes(root: ParentNode, replace: (node: MdNode) => MdNode[] | undefined): void {
  const replacements = root.children.map((child) => {
    const replacement = replace(child);
    if (!replacement && isParent(child)) {
      replaceNodes(child, replace);
    }
    return replacement;
  });
  // Most lists of children stay as they are and need no copy.
  if (replacements.some(Boolean)) {
    root.children = root.children.flatMap((child, index) => replacements[index] ?? child);
  }
}
