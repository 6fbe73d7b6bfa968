import {usualTag} from './language_tag';

test.each([
  ['zh-Hans-CN', 'zh-CN'],
  ['zh-Hant-TW-u-fw-mon', 'zh-TW'],
  ['zh-Hans-TW', 'zh-Hans-TW'],
  ['zh-Hans', 'zh-Hans'],
  ['pt-BR-u-fw-mon', 'pt-BR'],
  ['vi', 'vi'],
])('Android means by %s what others call %s', (tag, expected) => {
  expect(usualTag(tag)).toBe(expected);
});
