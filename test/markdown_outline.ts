import {isParent, type MdNode} from '@/components/markdown/parser/tree';

/** A tree on one line: text stands as it is, any other node as `<type attributes>`, a parent closed by `</>`. */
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
