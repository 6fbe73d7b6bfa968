/*
 * Parses a source file and lists the places where a text is written together with its id. A walk
 * visits the whole syntax tree; for each node messagePartsOf picks the two expressions that could
 * be id and text, and textOf works out their value without running the code. Places with only one
 * part are skipped, and so are those where both are computed. If one alone is computed, the use is
 * kept with that part undefined, so that the caller can report it.
 */
import {parse} from '@babel/parser';
import type {Node} from '@babel/types';

/** A place in the code that names a text. `id` or `defaultMessage` is absent where it is computed. */
export type MessageUse = {line: number; id?: string; defaultMessage?: string};

/** Finds records and elements with `id` and `defaultMessage`, and calls of `getLocalizedMessage`. */
export function findMessages(code: string, fileName: string): MessageUse[] {
  // JSX is switched on only for .tsx: in a .ts file <Type>value is a cast, which would otherwise
  // be read as an element.
  const {program} = parse(code, {
    sourceType: 'module',
    plugins: fileName.endsWith('x') ? ['typescript', 'jsx'] : ['typescript'],
  });
  return [...walk(program)].flatMap((node) => {
    const [idNode, defaultNode] = messagePartsOf(node);
    if (!idNode || !defaultNode) {
      return [];
    }
    const use = {line: node.loc?.start.line ?? 0, id: textOf(idNode), defaultMessage: textOf(defaultNode)};
    // If both are computed, the code only passes a text on. It is checked where it is written.
    return use.id === undefined && use.defaultMessage === undefined ? [] : [use];
  });
}

/**
 * Yields a node before its children. Fields that hold lists, such as the arguments of a call, are
 * flattened by one level, and whatever is not a node is dropped, including null for a gap in an
 * array.
 */
function* walk(node: Node): Generator<Node> {
  yield node;
  for (const child of Object.values(node).flat().filter(isNode)) {
    yield* walk(child);
  }
}

function isNode(value: unknown): value is Node {
  return typeof value === 'object' && value !== null && 'type' in value;
}

function messagePartsOf(node: Node): (Node | null | undefined)[] {
  // Members are looked up by name, so their order in the code does not matter.
  const partsAmong = (members: Node[]) => [valueNamed('id', members), valueNamed('defaultMessage', members)];
  switch (node.type) {
    case 'ObjectExpression':
      return partsAmong(node.properties);
    case 'JSXOpeningElement':
      return partsAmong(node.attributes);
    case 'CallExpression':
      // The first argument is the locale; the two after it are the id and the text. Only a call by
      // the bare name counts, not one through an object.
      return nameOf(node.callee) === 'getLocalizedMessage' ? node.arguments.slice(1) : [];
    default:
      return [];
  }
}

/**
 * Returns the first member of that name. Spread members and quoted keys are not matched, and the
 * shorthand {id} gives the identifier, whose text textOf cannot tell. An attribute without a value
 * gives null, which the caller treats as absent.
 */
function valueNamed(name: string, members: Node[]) {
  for (const member of members) {
    if (member.type === 'ObjectProperty' && nameOf(member.key) === name) {
      return member.value;
    }
    if (member.type === 'JSXAttribute' && nameOf(member.name) === name) {
      return member.value;
    }
  }
  return undefined;
}

function nameOf(node: Node): string | undefined {
  return node.type === 'Identifier' || node.type === 'JSXIdentifier' ? node.name : undefined;
}

function textOf(node: Node): string | undefined {
  switch (node.type) {
    case 'StringLiteral':
      return node.value;
    case 'TemplateLiteral':
      // A template counts as written out only if nothing is inserted: `Pin it` is a text,
      // `post.${kind}` is not.
      return node.expressions.length === 0 ? node.quasis[0].value.cooked : undefined;
    case 'JSXExpressionContainer':
      return textOf(node.expression);
    case 'BinaryExpression': {
      const [left, right] = [textOf(node.left), textOf(node.right)];
      // Compared with undefined because an empty string is a known text. As the sides are worked
      // out first, longer chains work too: 'Pin' + ' ' + 'it' gives "Pin it".
      return left === undefined || right === undefined ? undefined : left + right;
    }
    default:
      return undefined;
  }
}
