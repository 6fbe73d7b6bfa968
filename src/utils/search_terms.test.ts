import {writeLine} from './log';
import {convertSearchTermToRegex, parseSearchTerms} from './search_terms';

test.each([
  ['"red fox" "" dog', ['red fox', 'dog']],
  ['a in: town -from:ann IN:x', ['a', 'IN:x']],
  ['@ann.le (#tag!) a+b', ['ann.le', '#tag', 'a', 'b']],
  ['¿phở? wild.* ...', ['phở', 'wild.*', '']],
  ['"open', ['open']],
])('the terms of %j are %j', (text, terms) => {
  expect(parseSearchTerms(text)).toEqual(terms);
});

test('a line break gives no terms, and a log entry without the text', () => {
  const logged = jest.fn();
  writeLine.fill(logged);
  expect(parseSearchTerms('"a" secret\nword')).toBeUndefined();
  expect(logged.mock.calls).toEqual([['error', expect.not.stringContaining('secret')]]);
});

test.each([
  ['cat', 'Cat cats a.cat', ['Cat', 'cat']],
  ['cat*', 'cats scat', ['cat']],
  ['#tag', '#tag a#tag #tag', ['#tag', ' #tag']],
  ['東京*', '在東京都', ['東京']],
  ['a.c', 'abc a.c', ['a.c']],
  ['phở', 'Phở, phởn và phở', ['Phở', 'phở']],
  ['đi*', 'Đi điện xđi', ['Đi', 'đi']],
  ['an', 'đan an anô', ['an']],
  ['#đá', 'ở#đá #đá', [' #đá']],
  ['мир', 'мир миру', ['мир']],
  ['cat', '這是cat嗎', ['cat']],
  ['dang', 'Đặng đãng, dangs', ['Đặng', 'đãng']],
  ['dự án*', 'Du an', ['Du an']],
  ['phở', 'Phở'.normalize('NFD'), ['Phở'.normalize('NFD')]],
])('the term %s in %j finds %j', (term, text, found) => {
  expect(text.match(convertSearchTermToRegex(term).pattern)).toEqual(found);
});
