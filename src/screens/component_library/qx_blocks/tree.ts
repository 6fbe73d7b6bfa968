import type {QxBlock, QxBlockType} from '@/components/qx_blocks/model';

export type ListName = 'root' | 'content' | 'items' | 'columns' | 'header';

/** The way to a block. Its first step is always in "root". */
export type BlockPath = {list: ListName; index: number}[];

const ROOT_ADDABLE_TYPES: QxBlockType[] = [
  'text',
  'divider',
  'button',
  'static_select',
  'image',
  'container',
  'column_set',
  'collapsible',
];
const COLUMN_SET_ADDABLE_TYPES: QxBlockType[] = ['column'];

export function pathKey(path: BlockPath): string {
  return path.map(({list, index}) => `${list}:${index}`).join('/');
}

export function addableTypesForList(list: ListName): QxBlockType[] {
  return list === 'columns' ? COLUMN_SET_ADDABLE_TYPES : ROOT_ADDABLE_TYPES;
}

/** The lists of a block's children, in the order of the tree. New children are added to the last list. */
export function childListsOf(block: QxBlock): {name: ListName; blocks: QxBlock[]}[] {
  switch (block.type) {
    case 'container':
      return [{name: 'content', blocks: block.content}];
    case 'column':
      return [{name: 'items', blocks: block.items}];
    case 'column_set':
      return [{name: 'columns', blocks: block.columns}];
    case 'collapsible':
      return [
        {name: 'header', blocks: block.header},
        {name: 'content', blocks: block.content},
      ];
    default:
      return [];
  }
}

/** The block at the end of a path, with the list that holds it. Nothing when the path leads nowhere. */
export function findBlock(blocks: QxBlock[], path: BlockPath) {
  let lists = [{name: 'root', blocks}];
  let found;
  for (const {list, index} of path) {
    const siblings = lists.find(({name}) => name === list)?.blocks ?? [];
    const block = siblings.at(index);
    if (!block) {
      return undefined;
    }
    found = {block, siblings, list, index};
    lists = childListsOf(block);
  }
  return found;
}

export type Located = NonNullable<ReturnType<typeof findBlock>>;

export function updateBlockAt(blocks: QxBlock[], path: BlockPath, block: QxBlock): QxBlock[] {
  return editCopy(blocks, path, ({siblings, index}) => siblings.splice(index, 1, block));
}

export function removeBlockAt(blocks: QxBlock[], path: BlockPath): QxBlock[] {
  return editCopy(blocks, path, ({siblings, index}) => siblings.splice(index, 1));
}

export function insertBlockAt(
  blocks: QxBlock[],
  path: BlockPath,
  added: QxBlock,
  mode: 'sibling' | 'child',
): QxBlock[] {
  return editCopy(blocks, path, ({block, siblings, index}) =>
    mode === 'sibling' ? siblings.splice(index + 1, 0, added) : childListsOf(block).at(-1)?.blocks.push(added),
  );
}

/** `target` is an index in the same list. */
export function moveBlockAt(blocks: QxBlock[], path: BlockPath, target: number): QxBlock[] {
  return editCopy(blocks, path, ({siblings, index}) => siblings.splice(target, 0, ...siblings.splice(index, 1)));
}

export function serializeQxBlocks(blocks: QxBlock[]): string {
  return JSON.stringify(blocks, null, 2);
}

function editCopy(blocks: QxBlock[], path: BlockPath, edit: (found: Located) => unknown): QxBlock[] {
  const copy: QxBlock[] = JSON.parse(JSON.stringify(blocks));
  const found = findBlock(copy, path);
  if (found) {
    edit(found);
  }
  return copy;
}
