import {aFile} from '@test/fixtures';

import {getFileType, isAudio, isDocument, isImage, isVideo} from './kinds';
import {getExtensionFromMime, lookupMimeType} from './mime';

test.each([
  {name: 'a.webp', extension: 'webp', mime_type: 'image/webp', shownAs: 'isImage', icon: 'other'},
  {name: 'a.psd', extension: 'psd', mime_type: 'image/vnd.adobe.photoshop', shownAs: '', icon: 'image'},
  {name: 'a.PNG', extension: '', mime_type: '', shownAs: 'isImage', icon: 'other'},
  {name: 'a.png', extension: 'png', mime_type: 'text/html', shownAs: '', icon: 'image'},
  {name: 'a.TS', extension: 'TS', mime_type: 'text/plain; charset=utf-8', shownAs: 'isDocument', icon: 'code'},
  {name: 'a.mp3', extension: 'mp3', mime_type: '', shownAs: 'isAudio', icon: 'audio'},
  {name: 'a.wav', extension: 'wav', mime_type: 'audio/x-wav', shownAs: 'isAudio', icon: 'audio'},
  {name: 'a.m4a', extension: 'm4a', mime_type: 'audio/x-m4a', shownAs: 'isAudio', icon: 'audio'},
  {name: 'a.mp4', extension: 'mp4', mime_type: '', shownAs: 'isVideo', icon: 'video'},
])('$name of type "$mime_type" passes "$shownAs" and has the icon $icon', ({shownAs, icon, ...fields}) => {
  const file = aFile(fields);
  const passed = [isAudio, isDocument, isImage, isVideo].filter((test) => test(file));
  expect(passed.map(({name}) => name).join()).toBe(shownAs);
  expect(getFileType(file)).toBe(icon);
});

test.each([
  ['Report.PDF', 'application/pdf'],
  ['xml', 'application/xml'],
  ['name.', 'application/octet-stream'],
  ['a.constructor', 'application/octet-stream'],
])('%p has the type %p', (name, type) => {
  expect(lookupMimeType(name)).toBe(type);
});

test('a type with parameters has its extension', () => {
  expect(getExtensionFromMime(' Text/Plain; charset=utf-8')).toBe('txt');
});
