import {TextDecoder} from 'node:util';

import {readableText} from './texts';

// This decoder knows more than UTF-8, as a browser's does. The one that Expo brings for phones does not.
beforeAll(() => Object.assign(globalThis, {TextDecoder}));

test.each([
  ['UTF-8', [0x63, 0x61, 0x66, 0xc3, 0xa9], 'café'],
  ['UTF-8 with a mark in front', [0xef, 0xbb, 0xbf, 0x63, 0xc3, 0xa9], 'cé'],
  ['UTF-8 with a damaged letter', [0x63, 0xc3, 0xa9, 0xe9], 'cé\ufffd'],
  ['the old encoding of Windows', [0x63, 0x61, 0x66, 0xe9], 'café'],
  ['UTF-16', [0xff, 0xfe, 0x63, 0, 0xe9, 0], 'cé'],
])('a text in %s is read', (_, bytes, text) => {
  expect(readableText(new Uint8Array(bytes).buffer)).toBe(text);
});
