import {getMarkdownImageSize, removeImageProxyForKey} from './markdown';

const wide = {width: 200, height: 100};

test.each([
  [{width: 30, height: 40}, wide, {width: 30, height: 40}],
  [{width: 50}, wide, {width: 50, height: 25}],
  [{height: 50}, wide, {width: 100, height: 50}],
  [{width: 50}, {width: 200, height: 0}, {width: 50, height: 50}],
  [undefined, wide, wide],
  [undefined, undefined, {width: 300, height: 300}],
])('an image written as %j and known as %j is drawn as %j', (written, known, size) => {
  expect(getMarkdownImageSize(false, false, written, known, 300)).toEqual(size);
});

test.each([
  ['https://chat.vn/api/v4/image?url=https%253A%252F%252Fa.vn%252Fp.png', 'https://a.vn/p.png'],
  ['/api/v4/image?url=100%25', '100%'],
  ['picture?x=1&url=', 'picture?x=1&url='],
])('the image %s is listed as %s', (url, key) => {
  expect(removeImageProxyForKey(url)).toBe(key);
});
