import {splitLatexCodeInLines} from './lines';
import {typeset} from './typeset';

const tex = String.raw;

test.each([
  [tex`a \\ b \\ c`, ['a', 'b', 'c']],
  [tex`\begin{matrix} a \\ b \end{matrix} \\ c`, [tex`\begin{matrix} a \\ b \end{matrix}`, 'c']],
  [tex`x^{2 \\ y}`, [tex`x^{2 \\ y}`]],
  [tex`\{ \\ x`, [tex`\{`, 'x']],
  [tex`a \\ { \\ b`, ['a', tex`{ \\ b`]],
])('splits %s', (code, lines) => {
  expect(splitLatexCodeInLines(code)).toEqual(lines);
});

test.each([tex`\frac{a}{b}`, tex`a = b \tag{1}`])('gives %s a size', (latex) => {
  const formula = typeset(latex, true);
  expect('svg' in formula && formula.width > 1 && formula.width < 30 && formula.height > 1).toBe(true);
});

test.each([
  ['x^{2', /brace/],
  [tex`\href{javascript:alert(1)}{x}`, /Undefined control sequence/],
  [tex`\mmlToken{mi}[href="javascript:alert(1)"]{x}`, /Undefined control sequence/],
  ['x'.repeat(16_000), /too long/],
])('a broken, linking or endless formula is refused with its reason (%#)', (latex, error) => {
  expect(typeset(latex, true)).toEqual({error: expect.stringMatching(error)});
});

test('what one formula declares does not change the next', () => {
  const before = typeset(tex`\frac{a}{b}`, true);
  typeset(tex`\DeclareMathOperator{\frac}{spoilt}`, true);
  expect(typeset(tex`\frac{a}{b}`, true)).toEqual(before);
});
