import {clientOf} from '@test/requests';

import {secureStorage} from '@/platform/secure_storage';

import type {Client} from '.';

const SERVER = 'https://chat.example/sub';

test.each([
  [[], {}],
  [['token', 'csrf'], {Authorization: 'BEARER token', 'X-CSRF-Token': 'csrf'}],
  [['', '', 'secret'], {Authorization: 'BEARER ', 'X-Tavrinelle-Preauth-Secret': 'secret'}],
])('a client made with %j sends its headers and stores nothing', async (credentials, headers) => {
  expect(clientOf(SERVER, ...credentials).getRequestHeaders('post')).toEqual({Accept: 'application/json', ...headers});
  expect(await secureStorage.listServers()).toEqual([]);
});

test.each<[string, (client: Client) => string]>([
  [`${SERVER}/api/v4/files/f1`, (c) => c.getFileUrl('f1', 0)],
  [`${SERVER}/api/v4/files/f1/thumbnail?1700`, (c) => c.getFileThumbnailUrl('f1', 1700)],
  [`${SERVER}/api/v4/files/f1/preview`, (c) => c.getFilePreviewUrl('f1')],
  [`${SERVER}/api/v4/emoji/e1/image`, (c) => c.getCustomEmojiImageUrl('e1')],
  ['/api/v4/users/u1/image', (c) => c.getProfilePictureUrl('u1', 0)],
  ['/api/v4/users/u1/image?_=1700', (c) => c.getProfilePictureUrl('u1', 1700)],
  ['/api/v4/users/u1/image/default', (c) => c.getDefaultProfilePictureUrl('u1')],
  ['/api/v4/teams/t1/image?_=1700', (c) => c.getTeamIconUrl('t1', 1700)],
  ['https://site.example/a', (c) => c.getAbsoluteUrl('https://site.example/a')],
])('the address %s', (address, make) => {
  expect(make(clientOf(SERVER))).toBe(address);
});

test.each([
  ["a:b@c!$&'()*+,;=", "a:b@c!$&'()*+,;="],
  ['p1/reveal?x#y', 'p1%2Freveal%3Fx%23y'],
  ['%2e%2e', '%252e%252e'],
  ['a..b ü', 'a..b%20%C3%BC'],
])('the id %p stays one segment', (id, segment) => {
  expect(clientOf(SERVER).getPostRoute(id)).toBe(`/api/v4/posts/${segment}`);
});

test.each(['.', '..', '../users/me', 'a/../b', 'a\\..'])('the id %p is refused', async (id) => {
  await expect(clientOf(SERVER).getPost(id)).rejects.toThrow('leads to another route');
  await expect(clientOf(SERVER).doPostAction('p1', id)).rejects.toThrow('leads to another route');
});
