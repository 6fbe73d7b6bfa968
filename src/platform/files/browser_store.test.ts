import {harmlessAddress} from './browser_store';

const OTHER = 'application/octet-stream';

test.each([
  ['video/quicktime', 'video/quicktime'],
  ['audio/webm;codecs=opus', 'audio/webm'],
  ['text/html', OTHER],
  ['image/svg+xml', OTHER],
  ['video/x+xml', OTHER],
  ['', OTHER],
])('a file of type "%s" has an address of type %s', (type, expected) => {
  jest.spyOn(URL, 'createObjectURL').mockImplementation((content) => (content as Blob).type);
  expect(harmlessAddress(new Blob([], {type}))).toBe(expected);
});
