import {LANGUAGES} from '@/utils/code_languages';

import {type CodeToken, tokenizeCode} from './tokenize';

const CODE = 'if (a < 1) {\n\n\treturn "b"; // c > \'d\' &amp;\n}';

test('every language that we name has a grammar, which keeps the code as it is', () => {
  for (const {key} of LANGUAGES) {
    const texts = tokenizeCode(CODE, key).map(({text}) => text);
    expect([key, texts.join('')]).toEqual([key, CODE]);
  }
});

test('tells the kinds of token', () => {
  const colored = ['keyword if', 'value 1', 'keyword return', 'string "b"', "comment // c > 'd' &amp;"];
  expect(coloredIn(tokenizeCode(CODE, 'javascript'))).toEqual(colored);
});

test.each([
  ['xml', '<style>a { color: red }</style><script>return 1</script>', ['value color', 'keyword return', 'value 1']],
  ['javascript', 'gql`query { a }`', ['keyword query']],
  ['markdown', '<b>bold</b>', ['keyword b']],
  ['yaml', 'a: <%= nil %>', ['value nil']],
  ['pgsql', 'DO $$ import a\ndef b(): return None $$', ['keyword def', 'value None']],
])('%s that is drawn first has colours in code of other languages too', async (language, code, colored) => {
  jest.resetModules();
  const fresh = await import('./tokenize');
  expect(coloredIn(fresh.tokenizeCode(code, language))).toEqual(expect.arrayContaining(colored));
});

function coloredIn(tokens: CodeToken[]): string[] {
  return tokens.flatMap(({kind, text}) => (kind ? `${kind} ${text}` : []));
}
