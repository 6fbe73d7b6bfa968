import {NetworkManager} from '@/client/network_manager';

import {pictureAddress, pictureHeaders} from './picture_headers';

const ROOT = 'https://chat.example';
const BELOW = 'https://example.org/chat';
const SESSION = 'BEARER secret';

beforeAll(async () => {
  await NetworkManager.createClient(ROOT, 'secret');
  await NetworkManager.createClient(BELOW, 'secret');
});

test.each([
  [ROOT, `${ROOT}/api/v4/users/u/image`, SESSION],
  [ROOT, `${ROOT}/api/v4/image?url=https%3A%2F%2Fa.vn%2Fp.png`, SESSION],
  [ROOT, `${ROOT}/static/emoji.png`, undefined],
  [ROOT, `${ROOT}/api/v4/../../plugins/x`, undefined],
  [ROOT, 'http://chat.example/api/v4/files/f', undefined],
  [ROOT, `${ROOT}:8443/api/v4/files/f`, undefined],
  [ROOT, `${ROOT}@evil.example/api/v4/files/f`, undefined],
  [ROOT, 'no address', undefined],
  [BELOW, `${BELOW}/api/v4/files/f`, SESSION],
  [BELOW, 'https://example.org/api/v4/files/f', undefined],
  ['https://gone.example', 'https://gone.example/api/v4/files/f', undefined],
])('on %s the picture %s is loaded with %s', (serverUrl, uri, authorization) => {
  expect(pictureHeaders(serverUrl, uri)?.Authorization).toBe(authorization);
});

test.each([
  'posts/p/reveal',
  'files/..%2Fposts%2Fp%2Freveal',
  'files/f/../../posts/p/reveal',
  'files/f/link',
  'users/me/image/../../../posts/p/reveal',
])('a message cannot use a picture to ask for %s', (route) => {
  const address = `${ROOT}/api/v4/${route}`;
  expect(pictureHeaders(ROOT, address)).toBeUndefined();
  expect(pictureAddress(ROOT, address)).not.toContain('reveal');
  expect(pictureAddress(ROOT, address)).not.toContain(ROOT);
});

test('nobody is led through a server without a proxy to the host of a picture', () => {
  const address = `${ROOT}/api/v4/image?url=https%3A%2F%2Fevil.example%2Fp.png`;
  expect(pictureAddress(ROOT, address, true)).toBe(address);
  expect(pictureAddress(ROOT, address)).not.toContain(ROOT);
});

test("a caller's headers win, and nothing asks for JSON", () => {
  const headers = pictureHeaders(ROOT, `${ROOT}/api/v4/files/f`, {Authorization: 'own'});
  expect(headers?.Authorization).toBe('own');
  expect(headers).not.toHaveProperty('Accept');
  expect(pictureHeaders(ROOT, 'https://other.example/a.png', {Accept: 'image/png'})).toBeUndefined();
});
