import {isParent, type MdDocument, type NodeType, type ParentNode} from '../parser/tree';

/** About what can be drawn in a tenth of a second. */
const BUDGET = 2500;

/** The work of drawing a node, in runs of plain text. A kind that is not listed counts as one. */
const COSTS: Partial<Record<NodeType, number>> = {
  softBreak: 0,
  hardBreak: 0,
  emph: 0,
  strong: 0,
  del: 0,
  // A message shows only the first cells of a table.
  table_row: 0,
  table_cell: 0,
  link: 2,
  hashtag: 2,
  checkbox: 2,
  item: 3,
  blockQuote: 4,
  emoji: 4,
  inline_entity_link: 5,
  at_mention: 10,
  channelLink: 10,
  latexInline: 15,
  image: 30,
  codeBlock: 30,
  table: 60,
};

/** A text within the limit of nodes can still hold thousands of mentions or formulas. Cuts it off, in place. */
export function cutWhenTooCostly(root: MdDocument): MdDocument {
  let left = BUDGET;

  function spendOn(parent: ParentNode) {
    for (const [index, node] of parent.children.entries()) {
      left -= COSTS[node.type] ?? 1;
      if (left < 0) {
        parent.children[index] = {type: 'maxNodesWarning'};
      } else if (isParent(node)) {
        spendOn(node);
      }
      if (left < 0) {
        return;
      }
    }
  }

  spendOn(root);
  return root;
}
