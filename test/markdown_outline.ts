import {isParent, type MdNode} from '@/components/markdown/parser/tree';

/**
 * Writes a tree on one line: texts as they are, other nodes as `<type attributes>`, and `</>` after a node's children.
 */
export function outline(node: MdNode): string {
  if (node.type === 'text') {
    return node.literal;
  }
  const content = isParent(node) ? node.children.map(outline).join('') : undefined;
  if (node.type === 'document') {
    return content ?? '';
  }
  const attributes = Object.entries(node)
    .filter(([name, value]) => name !== 'type' && name !== 'children' && value !== undefined)
    .map(([, value]) => (typeof value === 'string' ? value : JSON.stringify(value)));
  return `<${[node.type, ...attributes].join(' ')}>${content === undefined ? '' : `${content}</>`}`;
}
