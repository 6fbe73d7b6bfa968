import {render} from '@testing-library/react-native';
import type {ReactNode} from 'react';
import {Text} from 'react-native';

import {convertSearchTermToRegex} from '@/utils/search_terms';

import {parseMarkdown} from '../parser/parse';
import {transformMessage} from '../transforms/transform';
import {renderChildren, renderMarkdown, type Renderers} from './render';

const PARENTS = ['paragraph', 'heading', 'blockQuote', 'list', 'item', 'table', 'table_row', 'table_cell'];
const INLINE_PARENTS = ['emph', 'strong', 'del', 'link', 'mention_highlight', 'search_highlight'];
const plain: Renderers = {
  ...Object.fromEntries([...PARENTS, ...INLINE_PARENTS].map((type) => [type, renderChildren])),
  text: ({literal}) => literal,
  maxNodesWarning: () => '(cut)',
};

const flatten = (drawn: ReactNode): string =>
  Array.isArray(drawn) ? drawn.map(flatten).join('') : typeof drawn === 'string' ? drawn : '';
const draw = (text: string, renderers: Renderers = {}, maxNodes?: number) =>
  flatten(renderMarkdown(parseMarkdown(text), {...plain, ...renderers}, maxNodes));

test('a node is told what stands around it', () => {
  const text: Renderers['text'] = ({literal, context}) => `${literal}:${context.join('>')} `;
  expect(draw('## *a*\n|b\n|-\n|c', {text})).toBe(
    'a:heading2>emph b:table>table_header_row>table_cell c:table>table_row>table_cell ',
  );
});

test('a node is told whether it is the first or last of its parent', () => {
  const paragraph: Renderers['paragraph'] = ({first, last, children}) => [first && '[', children, last && ']'];
  expect(draw('a\n\n> b\n\nc', {paragraph})).toBe('[a[b]c]');
});

test('a kind without a renderer is left out with its content', () => {
  expect(draw('@a\n> b', {blockQuote: undefined, atMention: ({mentionName}) => mentionName})).toBe('a');
});

test.each([
  [6, 'abc'],
  [4, 'ab(cut)'],
  [0, 'abc'],
])('a limit of %d nodes leaves %s', (maxNodes, expected) => {
  expect(draw('a\n\nb\n\nc', {}, maxNodes)).toBe(expected);
});

test('React draws the elements without asking for keys', () => {
  const complain = jest.spyOn(console, 'error');
  const renderers: Renderers = {...plain, text: ({literal}) => <Text>{literal}</Text>};
  const view = render(<Text>{renderMarkdown(parseMarkdown('a *b **c** d* e'), renderers)}</Text>);
  expect(view.getByText('a b c d e')).toBeTruthy();
  expect(complain).not.toHaveBeenCalled();
  complain.mockRestore();
});

describe('16,000 hostile characters', () => {
  const fill = (unit: string, length = 16_000) => unit.repeat(length / unit.length);
  const nest = (opening: string, closing: string) => {
    const depth = 16_000 / (opening.length + closing.length);
    return `${opening.repeat(depth)}a${closing.repeat(depth)}`;
  };
  const sparseTable = `${fill('|a', 500)}\n${fill('|-', 500)}\n${fill('a\n', 500)}\n`;
  const options = {mentionKeys: [{key: 'a'}], searchPatterns: [convertSearchTermToRegex('a')]};

  /** Processor time, and further tries after a slow one, since other programs share the machine. */
  function millisecondsToDraw(text: string, goodEnough: number, renderers = plain) {
    let best = Infinity;
    for (let tries = 0; best >= goodEnough && tries < 8; tries++) {
      const before = process.cpuUsage();
      flatten(renderMarkdown(transformMessage(parseMarkdown(text), options), renderers));
      best = Math.min(best, process.cpuUsage(before).user / 1000);
    }
    return best;
  }

  // A slow machine gets a higher limit, measured by drawing as many harmless characters.
  let limit = 100;
  beforeAll(() => {
    limit = Math.max(limit, 15 * millisecondsToDraw(fill('Some *plain* words, and [a link](https://a.example). '), 0));
  });

  // prettier-ignore
  test.each([
    ...[
      '*', '*a _', '~~a ', '`', '`a``', '[', '![', '[a](', '![a](b =1', '[a]: b\n', '<', '<a ', '<!--', '&#', '\\', '$a ',
      '>', '> a\n', '- ', '-\n', '1. ', '|', '@', '@.', '#a.', ':a', ':) ', '~', 'a ', 'a@', 'a.', 'www.', 'www.a ', 'http://',
      'tel:', '*#', '*@', '\u202e', '\u200b@a', '\ud800',
    ].map((unit) => [JSON.stringify(unit), fill(unit)]),
    ['nested emphasis', nest('*a ', ' a*')],
    ['nested strong', nest('*', '*')],
    ['nested links', nest('[', '](a)')],
    ['nested images', nest('![', '](a)')],
    ['nested sized images', nest('![', '](a =1)')],
    ['tables with short rows', fill(sparseTable)],
  ])('of %s are drawn quickly and not deeply', (_, text) => {
    let depth = 0;
    const renderers: Renderers = {
      ...plain,
      text: ({context}) => {
        depth = Math.max(depth, context.length);
        return null;
      },
    };
    expect(millisecondsToDraw(text, limit, renderers)).toBeLessThan(limit);
    expect(depth).toBeLessThan(70);
  });

  test.each([fill('>'), fill(sparseTable)])('that had to be cut end with the warning (%#)', (text) => {
    expect(draw(`start\n\n${text}\n\nend`)).toMatch(/^starta*\(cut\)$/);
  });
});
