import {cloneElement, isValidElement, type ReactNode} from 'react';

import {
  isParent,
  type MdDocument,
  type MdNode,
  type NodeAttributes,
  type NodeType,
  type ParentNode,
} from '../parser/tree';

const DEFAULT_MAX_NODES = 16_000;

type Placement = {
  /** The types of the enclosing nodes, outermost first. Special names: "heading1" and so on, "table_header_row". */
  context: string[];
  /** The children, already drawn. Each element has its key. */
  children: ReactNode[];
  /** Whether the node is the first, or the last, child of its parent. */
  first: boolean;
  last: boolean;
};

export type NodeProps<Type extends NodeType> = Omit<NodeAttributes[Type], 'children'> & Placement;

type RenderersByType = {[Type in NodeType]?: (props: NodeProps<Type>) => ReactNode};

/**
 * How each kind of node is drawn. A kind without an entry is left out with all its content. These are plain functions,
 * not components, so they cannot use hooks.
 */
export type Renderers = Omit<RenderersByType, 'document' | 'at_mention' | 'edited_indicator'> & {
  atMention?: RenderersByType['at_mention'];
  editedIndicator?: RenderersByType['edited_indicator'];
};

/** For kinds that draw nothing of their own, like `strong`: their text finds them in its `context`. */
export function renderChildren({children}: Placement): ReactNode {
  return children;
}

/** Draws at most `maxNodes` nodes (0: the default). If there are more, `maxNodesWarning` is the last block. */
export function renderMarkdown(document: MdDocument, renderers: Renderers, maxNodes = 0): ReactNode[] {
  const byType: RenderersByType = {
    ...renderers,
    at_mention: renderers.atMention,
    edited_indicator: renderers.editedIndicator,
  };
  let nodesLeft = maxNodes > 0 ? maxNodes : DEFAULT_MAX_NODES;
  let isCut = false;

  function renderContent(parent: ParentNode, context: string[]): ReactNode[] {
    const drawn: ReactNode[] = [];
    for (let index = 0; index < parent.children.length; index++) {
      const node = parent.children[index];
      isCut ||= nodesLeft-- === 0 || node.type === 'maxNodesWarning';
      if (isCut) {
        break;
      }
      if (byType[node.type]) {
        const first = index === 0;
        const children = isParent(node) ? renderContent(node, [...context, contextNameOf(node, first)]) : [];
        const last = isCut || index === parent.children.length - 1;
        drawn.push(withKey(renderNode(byType, node, {context, children, first, last}), index));
      }
    }
    return drawn;
  }

  const blocks = renderContent(document, []);
  if (isCut) {
    const warning = renderers.maxNodesWarning?.({context: [], children: [], first: blocks.length === 0, last: true});
    blocks.push(withKey(warning, 'warning'));
  }
  return blocks;
}

function renderNode<Type extends NodeType>(renderers: RenderersByType, node: MdNode<Type>, placement: Placement) {
  const attributes: NodeAttributes[Type] = node;
  return renderers[node.type]?.({...attributes, ...placement});
}

function contextNameOf(node: ParentNode, first: boolean): string {
  if (node.type === 'heading') {
    return `heading${node.level}`;
  }
  return node.type === 'table_row' && first ? 'table_header_row' : node.type;
}

function withKey(drawn: ReactNode, key: number | string): ReactNode {
  return isValidElement(drawn) ? cloneElement(drawn, {key}) : drawn;
}
