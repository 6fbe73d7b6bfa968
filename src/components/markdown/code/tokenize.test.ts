import {LANGUAGES} from '@/utils/code_languages';

import {tokenizeCode} from './tokenize';

const CODE = 'if (a < 1) {\n\n\treturn "b"; // c\n}';

test('every language that we name has a grammar, which keeps the code as it is', () => {
  for (const {key} of LANGUAGES) {
    const texts = tokenizeCode(CODE, key).map(({text}) => text);
    expect([key, texts.join('')]).toEqual([key, CODE]);
  }
});

test('tells the kinds of token', () => {
  const colored = tokenizeCode(CODE, 'javascript').flatMap(({kind, text}) => (kind ? `${kind} ${text}` : []));
  expect(colored).toEqual(['keyword if', 'value 1', 'keyword return', 'string "b"', 'comment // c']);
});
