import {
  AT_MENTION_REGEX,
  AT_MENTION_SEARCH_REGEX,
  CHANNEL_MENTION_REGEX_DELAYED,
  CODE_REGEX,
  MENTIONS_REGEX,
  SPECIAL_MENTIONS_REGEX,
} from './mention_patterns';

test.each([
  ['@ann @bo smith', AT_MENTION_REGEX, 'bo smith'],
  ['to @', AT_MENTION_REGEX, ''],
  ['mail ann@host', AT_MENTION_REGEX, undefined],
  ['@ann\nnext', AT_MENTION_REGEX, undefined],
  ['from:   ann from: bob', AT_MENTION_SEARCH_REGEX, 'ann from: bob'],
  ['xfrom:ann', AT_MENTION_SEARCH_REGEX, undefined],
  ['~a', CHANNEL_MENTION_REGEX_DELAYED, undefined],
  ['~ab', CHANNEL_MENTION_REGEX_DELAYED, 'ab'],
])('in %j, %p finds the typed term %j', (text, pattern, term) => {
  expect(pattern.exec(text)?.at(-1)).toBe(term);
});

test.each([
  ['@anna.le. @Ánh _@anna_ @𠀋-1 ſ@x', MENTIONS_REGEX, ['anna.le', 'Ánh', 'anna_', '𠀋-1', 'x']],
  ['ann@host a_@b @... @٣', MENTIONS_REGEX, []],
  ['@here. @ALL @channel_', SPECIAL_MENTIONS_REGEX, ['here', 'ALL', 'channel']],
  ['@here.now @all_x @channel-1 x@here', SPECIAL_MENTIONS_REGEX, []],
])('in %j, %p finds the mentions %j', (text, pattern, names) => {
  expect([...text.matchAll(pattern)].map(([, name]) => name)).toEqual(names);
});

test.each([
  ['x ``a`b`` y `c`', 'x  y '],
  ['``a```', '``a```'],
  ['x\n  ~~~ js \n@all\n~~~\n\ny', 'x\ny'],
  ['~~~\n@all', '~~~\n@all'],
])('%j without its code is %j', (text, rest) => {
  expect(text.replace(CODE_REGEX, '')).toBe(rest);
});

test.each(['`', '~', ' ', '.', '~~~a'])('a long run of %j does not hold up the search for code', (unit) => {
  const text = `~~~${unit.repeat(16_000 / unit.length)}`;
  // A timeout cannot interrupt a search. So its processor time is measured, since other programs run too.
  const before = process.cpuUsage();
  expect(text.replace(CODE_REGEX, '')).toBe(text);
  expect(process.cpuUsage(before).user / 1000).toBeLessThan(100);
});
