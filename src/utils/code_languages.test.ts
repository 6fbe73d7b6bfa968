import {getHighlightLanguageFromNameOrAlias, getHighlightLanguageName} from './code_languages';

test.each([
  ['JSON', 'json', 'JSON'],
  ['C++', 'cpp', 'C/C++'],
  ['constructor', '', ''],
])('a code block marked %s is coloured as %p and called %p', (mark, key, name) => {
  expect([getHighlightLanguageFromNameOrAlias(mark), getHighlightLanguageName(mark)]).toEqual([key, name]);
});
