import {mkdirSync, mkdtempSync, rmSync, writeFileSync} from 'node:fs';
import {tmpdir} from 'node:os';
import {join} from 'node:path';
import {brotliDecompressSync} from 'node:zlib';

import {startProxy} from '../real_server';
import {afterTest, connect, send, start} from '../test_client';

const ISOLATED = {'cross-origin-opener-policy': 'same-origin', 'cross-origin-embedder-policy': 'credentialless'};

const root = mkdtempSync(join(tmpdir(), 'page-'));
const folder = join(root, 'build');

beforeAll(() => {
  mkdirSync(folder);
  ['index.html', 'app.js', 'sqlite.wasm', '../secret.txt'].forEach((name) => writeFileSync(join(folder, name), name));
});
afterAll(() => rmSync(root, {recursive: true}));

test.each([
  ['/', 'index.html', 'text/html; charset=utf-8'],
  ['/vesk/channels/design?x=1', 'index.html', 'text/html; charset=utf-8'],
  ['/app.js?v=2', 'app.js', 'text/javascript; charset=utf-8'],
  ['/sqlite.wasm', 'sqlite.wasm', 'application/wasm'],
])('%s is served from %s', async (path, content, type) => {
  const {bytes, headers} = await send(await start({page: {folder}}), `GET ${path}`);
  expect(bytes.toString()).toBe(content);
  expect(headers).toMatchObject({...ISOLATED, 'content-type': type});
  expect(headers['content-security-policy']).toContain("frame-ancestors 'self'");
});

test('a browser gets a file compressed, and after a new build the new one', async () => {
  const server = await start({page: {folder}});
  for (const content of ['first build', 'second build']) {
    writeFileSync(join(folder, 'built.js'), content);
    const {bytes, headers} = await send(server, 'GET /built.js', {headers: {'accept-encoding': 'gzip, br'}});
    expect(headers['content-encoding']).toBe('br');
    expect(brotliDecompressSync(bytes).toString()).toBe(content);
  }
});

test.each(['/missing.js', '/../secret.txt', '/%2e%2e%2fsecret.txt', '/..%5csecret.txt', '/%00.js', '/%E0.js'])(
  '%s is not found',
  async (path) => {
    expect((await send(await start({page: {folder}}), `GET ${path}`)).status).toBe(404);
  },
);

test("Metro's answers get the headers that it leaves out", async () => {
  const metro = await start();
  const answer = await send(await start({page: {metroUrl: metro.url}}), 'GET /index.bundle');
  expect(answer.bytes).toEqual((await send(metro, 'GET /index.bundle')).bytes);
  expect(answer.headers).toMatchObject(ISOLATED);
});

test('another origin may send our headers and read those of the answer', async () => {
  const server = await start();
  const asked = {origin: 'http://localhost:1', 'access-control-request-headers': 'authorization,connection-id'};
  expect(await send(server, 'OPTIONS /api/v4/posts', {headers: asked})).toMatchObject({
    status: 204,
    headers: {'access-control-allow-origin': '*', 'access-control-allow-headers': 'authorization,connection-id'},
  });
  const {headers} = await send(server, 'GET /api/v4/users/me');
  expect(headers['access-control-expose-headers']).toBe('Token, X-Version-Id, X-Reject-Reason, Cache-Control, Date');
});

test('in front of a real server, requests and events pass, but never its own websocket address', async () => {
  const real = await start();
  real.configure({WebsocketURL: 'wss://elsewhere.example'});
  const proxy = await startProxy({serverUrl: real.url, page: {folder}});
  afterTest(proxy.stop);

  expect((await send(proxy, 'GET /api/v4/config/client?format=old')).body).toEqual({
    ...real.state.config,
    WebsocketURL: '',
  });
  const foreign = {headers: {host: `foreign.example:${proxy.port}`}};
  expect((await send(proxy, 'GET /api/v4/config/client?format=old', foreign)).status).toBe(403);
  const login = await send(proxy, 'POST /api/v4/users/login', {body: {login_id: 'alice', password: 'practice'}});
  const socket = await connect(proxy, String(login.headers.token));
  real.configure({SiteName: 'Renamed'});
  expect((await socket.news()).at(-1)).toMatchObject({data: {config: {SiteName: 'Renamed', WebsocketURL: ''}}});

  await real.stop();
  await socket.closed;
  expect((await send(proxy, 'GET /api/v4/system/ping')).status).toBe(502);
});
