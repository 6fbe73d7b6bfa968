import {extractFilenameFromUrl, getUrlDomain, shownAddress} from './parse';
import {sanitizeUrl} from './rewrite';

test.each([
  ['chat.example', false, 'https://chat.example'],
  [' HTTPS://ann:pw@Chat.Example/Sub/?a=1#b ', false, 'https://chat.example/Sub'],
  ['http://chat.example', false, 'https://chat.example'],
  ['https://chat.example:8065//', true, 'http://chat.example:8065'],
  ['10.0.0.1:8065', false, 'https://10.0.0.1:8065'],
  ['chat.example:8065', false, 'https://chat.example:8065'],
  ['localhost:8800/sub', false, 'https://localhost:8800/sub'],
  ['ftp://chat.example', false, 'ftp://chat.example'],
])('the server %p with http %p is %p', (typed, useHttp, serverUrl) => {
  expect(sanitizeUrl(typed, useHttp)).toBe(serverUrl);
});

test.each([
  ['https://ann@site.example:81/a/b%20c.png?x=/y', 'site.example', 'b%20c.png'],
  ['https://evil.example\\@good.example/', 'evil.example', ''],
  ['picture?x=1', 'picture?x=1', 'picture'],
])('%p has the domain %p and the file name %p', (url, domain, fileName) => {
  expect([getUrlDomain(url), extractFilenameFromUrl(url)]).toEqual([domain, fileName]);
});

test.each([
  ['https://chat.example:8065/sub/', 'chat.example:8065/sub'],
  ['http://[::1]:8065', '[::1]:8065'],
  ['https://ch\u0430t.example', 'ch%D0%B0t.example'],
  ['https://chat.example\u2215x.evil.example:81', 'chat.example%E2%88%95x.evil.example:81'],
  ['https://\u202eelpmaxe.tahc/\u202ebus', '%E2%80%AEelpmaxe.tahc/%E2%80%AEbus'],
])('the server %p cannot be mistaken: %p', (serverUrl, shown) => {
  expect(shownAddress(serverUrl)).toBe(shown);
});
