import {extractFilenameFromUrl, getUrlDomain} from './parse';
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
