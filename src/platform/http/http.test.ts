import {setTimeout as pause} from 'node:timers/promises';
import {gzipSync} from 'node:zlib';

import {eventually} from '@test/eventually';
import {type Reply, type ScriptedServer, startScriptedServer} from '@test/scripted_server';

import {SECOND} from '@/constants/durations';
import {files} from '@/platform/files';
import {testDevice} from '@/platform/testing';

import {driver} from './driver';
import {
  clearCookiesForServer,
  createHttpClient,
  followRedirects,
  getCSRFFromCookie,
  type HttpClient,
  type HttpMethod,
  pageInfo,
  repeatWhileRefused,
  sessionAttributes,
} from './index';
import type {RequestOptions} from './types';

const CONFIG = {headers: {'X-App': 'all'}, waitForConnectivity: false, onError: () => {}, onSilence: () => {}};
const JSON_TYPE = {'Content-Type': 'application/json'};
const HEADERS_ONLY = {headers: JSON_TYPE};
const PAGE = '<!DOCTYPE html>Please log in';
const DOWNLOAD = {headers: {}, timeoutInterval: 5000};
const UPLOAD = {method: 'POST', multipart: {data: {channel_id: 'c1'}}, headers: {}, skipBytes: 6} as const;
const SECRET = {'X-Tavrinelle-Preauth-Secret': 'hush'};

let server: ScriptedServer;
let client: HttpClient;

beforeEach(async () => {
  testDevice.reset();
  server = await startScriptedServer();
  client = createHttpClient(server.url, CONFIG);
});
afterEach(() => server.stop());

describe('a request', () => {
  test.each([
    {body: {a: 1, b: undefined}, sent: '{"a":1}'},
    {body: 0, sent: '0'},
    {body: 'plain "text"', sent: 'plain "text"'},
    {body: '', sent: ''},
  ])('sends $body as $sent', async ({body, sent}) => {
    await client.request('post', '/x', {body, headers: {'x-app': 'own'}});
    expect(server.received).toMatchObject([{method: 'POST', body: sent, headers: {'x-app': 'own'}}]);
  });

  test.each<
    Pick<RequestOptions, 'mayWait' | 'noRetry' | 'onlyReads'> & {
      name: string;
      method: HttpMethod;
      replies: Reply[];
      code: number;
    }
  >([
    {name: 'is repeated until it works', method: 'get', replies: ['drop', {status: 503}, {}], code: 200},
    {name: 'is repeated when only the headers came', method: 'get', replies: [HEADERS_ONLY, {}], code: 200},
    {
      name: 'is not repeated when there is no more',
      method: 'get',
      replies: [{...HEADERS_ONLY, status: 204}],
      code: 204,
    },
    {name: 'is repeated three times at most', method: 'put', replies: Array(4).fill({status: 500}), code: 500},
    {name: 'is not repeated when it is refused', method: 'get', replies: [{status: 403}], code: 403},
    {name: 'is repeated when too many came at once', method: 'get', replies: [{status: 429}, {}], code: 200},
    {
      name: 'is not repeated when the server wants a long pause',
      method: 'get',
      replies: [{status: 429, headers: {'Retry-After': '60'}}],
      code: 429,
    },
    {name: 'is not repeated when it posts', method: 'post', replies: [{status: 429}], code: 429},
    {name: 'waits for its turn when it may', method: 'post', mayWait: true, replies: [{status: 429}, {}], code: 200},
    {name: 'that may wait is sent once', method: 'post', mayWait: true, replies: [{status: 503}], code: 503},
    {
      name: 'is repeated when a post only reads',
      method: 'post',
      onlyReads: true,
      replies: ['drop', HEADERS_ONLY, {}],
      code: 200,
    },
    {name: 'is not repeated when told so', method: 'get', noRetry: true, replies: [{status: 503}], code: 503},
  ])('$name', async ({method, mayWait, noRetry, onlyReads, replies, code}) => {
    server.replyWith(...replies);
    expect(await client.request(method, '/x', {mayWait, noRetry, onlyReads})).toMatchObject({code, ok: code < 300});
    expect(server.received).toHaveLength(replies.length);
  });

  test.each<{name: string; reply: Reply; message: RegExp}>([
    {name: 'no answer in time', reply: 'stall', message: /timed out/},
    {name: 'half an answer', reply: 'break', message: /./},
    {
      name: 'broken JSON',
      reply: {headers: JSON_TYPE, body: '{"a'},
      message: /not valid JSON/,
    },
  ])('rejects on $name', async ({reply, message}) => {
    server.replyWith(reply);
    await expect(client.request('post', '/x', {timeoutInterval: 500})).rejects.toThrow(message);
  });

  test('stops at an answer that unpacks to more than any server has to tell, and does not ask again', async () => {
    const body = gzipSync(`"${'a'.repeat(17 * 1024 * 1024)}"`);
    server.replyWith({headers: {'Content-Encoding': 'gzip'}, body}, {});
    await expect(client.request('get', '/x')).rejects.toThrow('too long');
    expect(server.received).toHaveLength(1);
  });

  test.each([
    {name: 'another is answered with 401', end: () => client.request('get', '/other')},
    {name: 'its client is invalidated', end: async () => client.invalidate()},
  ])('is cancelled when $name', async ({end}) => {
    server.replyWith('stall', {status: 401, body: {id: 'api.session_expired'}});
    const outcome = client.request('get', '/slow').catch((error: Error) => error.message);
    await server.nextRequest();
    await end();
    expect(await outcome).toBe('cancelled');
  });

  test.each<{rest: string; reply: Reply; seconds: number}>([
    {rest: 'an answer', reply: 'stall', seconds: 9},
    {rest: 'the rest of one', reply: 'half', seconds: 31},
  ])('that stays without $rest after a gap in the line is asked anew within seconds', async ({reply, seconds}) => {
    jest.useFakeTimers({doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate']});
    // A change can take the server long, and says nothing about how soon it tells something.
    const change = client.request('post', '/rewrite');
    jest.setSystemTime(Date.now() + 20 * SECOND);
    await change;
    server.replyWith(reply, {});
    const answer = client.request('get', '/x');
    await server.nextRequest();
    // The headers have come before the line dies.
    await pause(50);
    await jest.advanceTimersByTimeAsync(seconds * SECOND);
    jest.useRealTimers();
    expect(await answer).toMatchObject({code: 200});
  });

  test('to a slow server is not sent again for want of patience, which would make it slower still', async () => {
    jest.useFakeTimers();
    const answer = {ok: true, status: 200, headers: new Map(), body: null};
    const fetch = jest.spyOn(globalThis as unknown as {nodeFetch: () => Promise<unknown>}, 'nodeFetch');
    for (const seconds of [6, 20]) {
      fetch.mockImplementation(() => new Promise((resolve) => setTimeout(() => resolve(answer), seconds * 1000)));
      const asking = client.request('get', '/x');
      await jest.advanceTimersByTimeAsync(seconds * 1000);
      expect(await asking).toMatchObject({code: 200});
    }
    expect(fetch).toHaveBeenCalledTimes(2);
    fetch.mockRestore();
    jest.useRealTimers();
  });

  test.each([
    {failure: 'SSLHandshakeException: java.security.cert.CertPathValidatorException: Trust anchor for', isTold: true},
    {failure: 'SSLHandshakeException: Chain validation failed', isTold: true},
    {failure: 'SSLPeerUnverifiedException: Hostname 10.0.0.1 not verified:', isTold: true},
    {failure: 'SSLHandshakeException: connection closed', isTold: false},
  ])('tells of a bad certificate, not of a line that breaks: $failure', async ({failure, isTold}) => {
    const onError = jest.fn();
    jest
      .spyOn(globalThis as unknown as {nodeFetch: typeof fetch}, 'nodeFetch')
      .mockRejectedValueOnce(new Error(failure));
    await expect(createHttpClient(server.url, {...CONFIG, onError}).request('post', '/x')).rejects.toThrow(failure);
    expect(onError).toHaveBeenCalledTimes(Number(isTold));
  });

  test('never leaves for another host, nor after its client was invalidated', async () => {
    await expect(client.request('get', '@example.com/x')).rejects.toThrow('does not belong');
    await expect(client.request('get', `${server.url}0/x`)).rejects.toThrow('does not belong');
    client.invalidate();
    await expect(client.request('get', '/x')).rejects.toThrow('cancelled');
    expect(server.received).toEqual([]);
  });

  test('keeps the CSRF cookie, and sends no cookie back', async () => {
    server.replyWith({headers: {'Set-Cookie': 'QXCSRF=abc; Path=/'}});
    await client.request('post', '/login');
    await client.request('get', '/x');
    expect(server.received[1].headers.cookie).toBeUndefined();
    expect(await getCSRFFromCookie(server.url)).toBe('abc');
    await clearCookiesForServer(server.url);
    expect(await getCSRFFromCookie(server.url)).toBeUndefined();
  });

  test('carries the session attributes that its server asks for, while they are on', async () => {
    sessionAttributes.setSessionAttributesStableValues({model: 'Điện thoại', id: 'private'});
    sessionAttributes.upsertSessionAttributesField(server.url, {
      name: 'model',
      type: 'text',
      ttl_seconds: 1,
      grace_period_seconds: 1,
    });
    await client.request('get', '/off');
    sessionAttributes.setSessionAttributesEnabled(server.url, true);
    await client.request('get', '/on');
    const [off, on] = server.received.map(({headers}) => headers['x-tavrinelle-session-attributes']);
    expect([off, JSON.parse(String(on))]).toEqual([undefined, {model: 'Điện thoại'}]);
  });
});

test.each([
  {name: 'a request', start: () => client.request('get', '/x', {headers: SECRET, noRetry: true})},
  {name: 'an upload', start: () => client.upload('/x', '/cache/a.txt', {...UPLOAD, headers: SECRET})},
  {name: 'a download', start: () => client.download('/x', '/cache/b.txt', {...DOWNLOAD, headers: SECRET})},
])('$name does not take the shared secret to another host', async ({start}) => {
  await files.writeText('/cache/a.txt', 'content');
  const other = await startScriptedServer();
  const redirect = {status: 307, headers: {location: other.url}};
  server.replyWith(redirect, redirect);
  await expect(start()).rejects.toThrow();
  expect(other.received).toEqual([]);
  await other.stop();
});

test('the look for a redirect ends with the headers: a phone would load the whole file', async () => {
  const fetch = jest.spyOn(driver, 'fetch');
  await client.download('/x', '/cache/b.txt', {...DOWNLOAD, headers: SECRET});
  expect(fetch.mock.lastCall?.[1]?.signal?.aborted).toBe(true);
  fetch.mockRestore();
});

describe('a transfer', () => {
  test('uploads the whole file under its name, and gives a refusal as an answer', async () => {
    await files.writeText('/cache/báo #3.txt', 'whole content');
    server.replyWith({status: 413, body: {id: 'too_large'}});
    expect(await client.upload('/files', 'file:///cache/báo #3.txt', UPLOAD)).toEqual({
      code: 413,
      data: {id: 'too_large'},
    });
    expect(server.received[0].body).toMatch(
      /"channel_id"\r\n\r\nc1.*name="files"; filename="báo #3.txt"\r\n\r\nwhole content/s,
    );
  });

  test('sends a file again when the server has refused it as one request too many', async () => {
    await files.writeText('/cache/a.txt', 'content');
    server.replyWith({status: 429}, {status: 201});
    expect(await client.upload('/files', '/cache/a.txt', UPLOAD)).toMatchObject({code: 201});
  });

  test('waits as long as the server wants, and no chance makes that too long', async () => {
    jest.useFakeTimers();
    jest.spyOn(Math, 'random').mockReturnValue(0.99);
    const ask = jest.fn(async () => ({status: 429, headers: {'Retry-After': '5'}}));
    const asking = repeatWhileRefused(ask);
    await jest.advanceTimersByTimeAsync(10 * SECOND);
    expect(ask).toHaveBeenCalledTimes(2);
    await jest.advanceTimersByTimeAsync(5 * SECOND);
    expect(ask).toHaveBeenCalledTimes(3);
    expect(await asking).toMatchObject({status: 429});
    jest.useRealTimers();
    jest.restoreAllMocks();
  });

  test('lets two uploads run at a time, and does not count the wait for a turn as silence', async () => {
    await files.writeText('/cache/a.txt', 'content');
    server.replyWith('stall', 'stall', {status: 201});
    const upload = (timeoutInterval: number) => client.upload('/files', '/cache/a.txt', {...UPLOAD, timeoutInterval});
    const silent = [upload(1500), upload(1500)].map((transfer) => transfer.catch((error: Error) => error.message));
    const cancelled = upload(1500);
    const waiting = upload(1200);
    cancelled.cancel();
    await expect(cancelled).rejects.toThrow('cancelled');
    expect(await waiting).toMatchObject({code: 201});
    expect(await Promise.all(silent)).toEqual(Array(2).fill(expect.stringContaining('timed out')));
    expect(server.received).toHaveLength(3);
  });

  test.each([
    {way: 'upload', start: () => client.upload('/files', '/cache/a.txt', UPLOAD)},
    {
      way: 'download',
      start: () => client.download('/file', '/cache/new/a.txt', {...DOWNLOAD, timeoutInterval: 60_000}),
    },
  ])('whose connection has died begins anew before the user would: $way', async ({start}) => {
    await files.writeText('/cache/a.txt', 'content');
    jest.useFakeTimers({doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate']});
    server.replyWith('stall', {});
    const answer = start();
    await server.nextRequest();
    await jest.advanceTimersByTimeAsync(31_000);
    jest.useRealTimers();
    expect(await answer).toMatchObject({code: 200});
  });

  test('downloads a file and tells its progress', async () => {
    const onProgress = jest.fn();
    server.replyWith({body: 'content'});
    await client.download('/file', '/cache/new/a.txt', DOWNLOAD).progress(onProgress);
    expect(await files.readText('/cache/new/a.txt')).toBe('content');
    expect(files.list('/cache/new')).toEqual(['a.txt']);
    expect(onProgress).toHaveBeenLastCalledWith(1, 7);
  });

  test.each<{name: string; reply: Reply; error: object}>([
    {name: 'refused', reply: {status: 403, body: 'no'}, error: {status_code: 403}},
    {name: 'broken', reply: 'break', error: {name: 'TransportError'}},
    {name: "proxy's page in place of a", reply: {body: PAGE}, error: {name: 'TransportError'}},
    {name: 'cancelled', reply: 'stall', error: {message: 'cancelled'}},
  ])('leaves no file of a $name download', async ({reply, error}) => {
    server.replyWith(reply);
    const download = client.download('/file', '/cache/new/a.txt', DOWNLOAD);
    if (reply === 'stall') {
      await server.nextRequest();
      download.cancel();
    }
    await expect(download).rejects.toMatchObject(error);
    expect(files.list('/cache/new')).toEqual([]);
  });

  test('keeps a page that was asked for', async () => {
    server.replyWith({body: PAGE});
    await client.download('/file', '/cache/new/a.html', {...DOWNLOAD, size: PAGE.length});
    expect(files.list('/cache/new')).toEqual(['a.html']);
  });

  test('leaves no file of a cancelled download that never ends', async () => {
    jest.spyOn(driver, 'download').mockImplementationOnce(async ({localPath}) => {
      await files.writeText(localPath, 'half');
      await new Promise(() => {});
    });
    const download = client.download('/file', '/cache/new/a.txt', DOWNLOAD);
    await eventually(() => expect(files.list('/cache/new')).toHaveLength(1));
    download.cancel();
    await expect(download).rejects.toThrow('cancelled');
    expect(files.list('/cache/new')).toEqual([]);
  });
});

describe('a foreign address', () => {
  test('is followed to its end, and only the host that was asked gets the headers', async () => {
    const other = await startScriptedServer();
    server.replyWith({status: 301, headers: {Location: '/b'}}, {status: 302, headers: {Location: `${other.url}/c`}});
    other.replyWith({status: 403});
    const result = await followRedirects(`${server.url}/a`, {secret: 's'}).finally(() => other.stop());
    expect(result).toEqual({url: `${other.url}/c`, redirectUrls: [`${server.url}/b`, `${other.url}/c`]});
    expect([...server.received, ...other.received].map(({headers}) => headers.secret)).toEqual(['s', 's', undefined]);
  });

  test('is not followed into another scheme', async () => {
    server.replyWith({status: 302, headers: {Location: 'file:///data'}});
    await expect(followRedirects(server.url)).rejects.toThrow('Only web addresses');
  });

  test.each([
    {html: '<title> A &amp;\n B&#x21;&#99999999; </title>', info: {title: 'A & B!&#99999999;'}},
    {html: `<title>A</title><META content='B' property=og:title>`, info: {title: 'B'}},
    {html: '<link rel="shortcut icon" href="//cdn.test/i.png">', info: {favicon: 'http://cdn.test/i.png'}},
    {html: '<link rel=icon href="javascript:x"><meta property="og:image" content="data:,x">', info: {}},
    {html: `${'<meta '.repeat(90_000)}<title>Too late</title>`, info: {}},
  ])('gives $info of its page', async ({html, info}) => {
    server.replyWith({body: html});
    expect(await pageInfo(`${server.url}/page`)).toEqual(info);
  });
});
