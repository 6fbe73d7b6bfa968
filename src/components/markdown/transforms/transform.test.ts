import {outline} from '@test/markdown_outline';

import {convertSearchTermToRegex} from '@/utils/search_terms';

import {parseMarkdown} from '../parser/parse';
import {transformMessage, type TransformOptions} from './transform';

const transformed = (text: string, options?: TransformOptions) =>
  outline(transformMessage(parseMarkdown(text), options));
const keys = (...words: string[]) => words.map((key) => ({key}));

test.each([
  ['0. a\n0. b', '<list true 0 true><item 0><paragraph>a</></><item 1><paragraph>b</></></>'],
  ['- [x] a', '<list false 1 true><item 1 true><paragraph><checkbox true>a</></></>'],
  ['- \\[ \\] a', '<list false 1 true><item 1 true><paragraph><checkbox false>a</></></>'],
  ['- [X] a\n\n  [x] b', '<list false 1 false><item 1><paragraph>[X] a</><paragraph>[x] b</></></>'],
  ['[![a](p)](/to)', '<paragraph><link /to><image p a /to></></>'],
  ['|[![a](p)](/to)\n|-', '<table 1><table_row><table_cell><link /to><image p a></></></></>'],
])('items are numbered, tasks get their box and pictures their link: %j', (text, expected) => {
  expect(transformed(text)).toBe(expected);
});

test.each([
  ['', '<paragraph><edited_indicator></>'],
  ['# a', '<heading 1>a<edited_indicator></>'],
  ['> a', '<blockQuote><paragraph>a</></><paragraph><edited_indicator></>'],
])('marks %j as edited', (text, expected) => {
  expect(transformed(text, {isEdited: true})).toBe(expected);
});

const POST_ID = 'a'.repeat(26);

test.each([
  [`https://CHAT.vn:8065/t/pl/${POST_ID}?view=citation`, `POST ${POST_ID}`],
  ['https://chat.vn:8065/t/channels/plans%3Fview%3Dcitation', 'CHANNEL plans'],
  ['https://chat.vn:8065/t/channels/plans', undefined],
  ['https://chat.vn:9000/t/channels/plans?view=citation', undefined],
  ['https://chat.vn:8065%2F@evil.vn/t/channels/plans?view=citation', undefined],
  ['https://chat.vn:8065/t/messages/@ann?view=citation', undefined],
])('the link %s cites %s', (url, entity) => {
  const expected = entity ? `<inline_entity_link ${entity} ${url}>` : `<link ${url}>a</>`;
  expect(transformed(`[a](${url})`, {serverUrl: 'https://chat.vn:8065'})).toBe(`<paragraph>${expected}</>`);
});

test.each<[string, TransformOptions, string]>([
  [
    '@John.smith @johnny @john_doe',
    {mentionKeys: keys('@john')},
    '«<at_mention John.smith>» <at_mention johnny> <at_mention john_doe>',
  ],
  ['john John @john', {mentionKeys: [{key: 'John', caseSensitive: true}]}, 'john «John» <at_mention john>'],
  ['Bob! bob__ bobby bob_x `bob`', {mentionKeys: keys('bob')}, '«Bob»! «bob»__ bobby bob_x <code bob>'],
  ['a @ann', {mentionKeys: keys(' ', '')}, 'a <at_mention ann>'],
  ['a.c abc', {mentionKeys: keys('a.c', '(')}, '«a.c» abc'],
  ['Đức ơi, hà và Hàn, Hà!', {mentionKeys: keys('Đức', 'Hà')}, '«Đức» ơi, «hà» và Hàn, «Hà»!'],
  ['phở, an ở ngoài', {highlightKeys: keys('ở', 'ngo')}, 'phở, an «ở» ngoài'],
  ['在東京都', {mentionKeys: keys('東京')}, '在«東京»都'],
  ['New York new', {highlightKeys: keys('new', 'new york')}, '«New York» «new»'],
  ['foo bar `x foo`', {searchPatterns: ['bar', 'foo'].map(convertSearchTermToRegex)}, '«foo» «bar» x «<code foo>»'],
  ['a', {searchPatterns: [convertSearchTermToRegex('')]}, 'a'],
  ['ann lee', {mentionKeys: keys('ann lee'), searchPatterns: [convertSearchTermToRegex('lee')]}, '«ann «lee»»'],
])('highlights in %j', (text, options, expected) => {
  const line = transformed(text, options).slice('<paragraph>'.length, -'</>'.length);
  expect(line.replace(/<\w*highlight\w*>/g, '«').replaceAll('</>', '»')).toBe(expected);
});
