import {getSearchParams, highlightsFor, removeChannelAndUserFiltersFromString} from './terms';

test.each([
  {term: '“deploy plan”', filter: 'ALL', sent: '"deploy plan"'},
  {term: 'plan', filter: 'SPREADSHEETS', sent: 'plan ext:xls ext:xlsx ext:csv ext:ods'},
] as const)('$term among $filter is sent as $sent', ({term, filter, sent}) => {
  expect(getSearchParams(term, filter).terms).toBe(sent);
});

test.each([
  ['from:ops1 in:town-square deploy', 'deploy'],
  ['From: ops1 deploy', 'deploy'],
  ['deploy channel:ops', 'deploy'],
  ['-in:ops admin:log deploy', 'admin:log deploy'],
])('in another team, %s becomes %s', (text, stripped) => {
  expect(removeChannelAndUserFiltersFromString(text)).toBe(stripped);
});

test.each<{name: string; term: string; matches?: Record<string, string[]>; words?: string[]}>([
  {name: 'the words that the server matched', term: 'dep*', matches: {post: ['deploy']}, words: ['deploy']},
  {name: 'nothing in a post that the server left out', term: 'dep*', matches: {other: ['deploy']}, words: undefined},
  {
    name: 'a phrase whole, the longest first',
    term: 'go "big plan"',
    matches: {post: ['big']},
    words: ['big plan', 'go'],
  },
  {name: 'the typed words when the server names none', term: 'in:ops plan', matches: undefined, words: ['plan']},
])('highlights $name', ({term, matches, words}) => {
  expect(highlightsFor(term, matches)('post')?.map((pattern) => pattern.term)).toEqual(words);
});
