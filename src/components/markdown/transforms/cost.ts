import {isParent, type MdDocument, type MdNode, type NodeType, type ParentNode} from '../parser/tree';

/** About what can be drawn in a tenth of a second. */
const BUDGET = 2500;

/** Each item is laid out as a row of boxes, which costs more than `COSTS` says. */
const MAX_LIST_ITEMS = 200;

/** The cost of drawing a node, relative to a run of plain text. A kind that is not listed costs 1. */
const COSTS: Partial<Record<NodeType, number>> = {
  softBreak: 0,
  hardBreak: 0,
  // A message shows only the first cells of a table.
  table_row: 0,
  table_cell: 0,
  emph: 2,
  strong: 2,
  paragraph: 3,
  link: 7,
  hashtag: 4,
  item: 2,
  emoji: 4,
  inline_entity_link: 5,
  checkbox: 8,
  blockQuote: 10,
  at_mention: 10,
  channelLink: 10,
  latexInline: 15,
  image: 30,
  codeBlock: 30,
  table: 160,
};

/** Matches a character that sets the writing direction, or a Latin letter soon after a right-to-left one. */
const CHANGE_OF_DIRECTION = /[\u202a-\u202e\u2066-\u2069]|[\u0590-\u08ff][^a-z\u0590-\u08ff]{0,8}[a-z]/gi;
const BRACKET = /[()[\]{}]/g;
/** Marks piled on one letter, or letters that join. Each is laid out together with all the others. */
const JOINED = /[\p{M}\u0590-\u08ff]{200,}/gu;

/** Cuts off what would take too long to draw: a text with few enough nodes can still hold thousands of formulas. */
export function cutWhenTooCostly(root: MdDocument): MdDocument {
  let left = BUDGET;
  let items = 0;

  function spendOn(parent: ParentNode) {
    for (let index = 0; index < parent.children.length; index++) {
      const node = parent.children[index];
      left -= node.type === 'item' && ++items > MAX_LIST_ITEMS ? Infinity : costOf(node);
      if (left < 0) {
        parent.children[index] = {type: 'maxNodesWarning'};
      } else if (isParent(node)) {
        spendOn(node);
      }
      if (left < 0) {
        parent.children.length = index + 1;
      }
    }
  }

  spendOn(root);
  return root;
}

function costOf(node: MdNode): number {
  return (COSTS[node.type] ?? 1) + costOfLayout(textOf(node));
}

/** What a node draws as it is written. Of a block of code, a message shows only the first lines. */
function textOf(node: MdNode): string {
  switch (node.type) {
    case 'text':
    case 'code':
    case 'htmlBlock':
    case 'htmlInline':
      return node.literal;
    case 'at_mention':
      return node.mentionName;
    case 'hashtag':
      return node.hashtag;
    case 'image':
      return node.alt;
    default:
      return '';
  }
}

/**
 * A change of direction ends one run and begins another. Brackets cost time because they are paired to find the
 * direction.
 */
function costOfLayout(text: string): number {
  const count = (pattern: RegExp) => text.match(pattern)?.length ?? 0;
  const joined = text.match(JOINED)?.reduce((sum, {length}) => sum + length ** 2 / 4000, 0) ?? 0;
  return 2 * count(CHANGE_OF_DIRECTION) + count(BRACKET) / 4 + joined;
}
