import {LocalConfig} from '@/constants/local_config';

import {extractStartLink, getYouTubeVideoId, isYoutubeLink} from './links';

const {VideoHost, VideoShortHost} = LocalConfig;

test.each([
  ['See https://a.example/x.', ''],
  ['https://a.example?q=1, then more', 'https://a.example?q=1'],
  ['`https://a.example` ![x](https://b.example)', ''],
])('%p opens with the link %p', (text, link) => {
  expect(extractStartLink(text)).toBe(link);
});

test.each([
  [`https://www.${VideoHost}/watch?feature=share&v=abcdefghijk`, true, 'abcdefghijk'],
  [`https://${VideoHost}/embed/abc_de-f`, true, 'abc_de-f'],
  [`https://${VideoShortHost}/abcde`, true, ''],
  [`https://${VideoHost.replace('.', 'x')}/watch?v=abcdefghijk`, false, ''],
])('%p is a video: %p, with the id %p', (url, isVideo, id) => {
  expect([isYoutubeLink(url), getYouTubeVideoId(url)]).toEqual([isVideo, id]);
});
