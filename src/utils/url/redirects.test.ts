import {once} from 'node:events';
import {createServer, type IncomingHttpHeaders} from 'node:http';
import type {AddressInfo} from 'node:net';

import {driver} from '@/platform/http/driver.sim';

import {getServerUrlAfterRedirect} from './redirects';

test('the search for a server follows redirects, and sends no secret over plain http', async () => {
  const received: IncomingHttpHeaders[] = [];
  const server = createServer((request, response) => {
    received.push(request.headers);
    response.writeHead(request.url === '/' ? 302 : 403, {location: '/chat/?from=root', connection: 'close'}).end();
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  const host = `127.0.0.1:${(server.address() as AddressInfo).port}`;

  const found = await getServerUrlAfterRedirect(host, {useHttp: true, preauthSecret: 'hush'});
  server.close();

  expect(found).toEqual({url: `http://${host}/chat`});
  expect(JSON.stringify(received)).not.toContain('hush');
});

test('a server that leads from plain http to https is kept with https', async () => {
  const answers = [{status: 301, headers: new Headers({location: 'https://chat.example/'})}, {status: 200}];
  const fetch = jest.spyOn(driver, 'fetch').mockImplementation(async () => answers.shift() as Response);
  expect(await getServerUrlAfterRedirect('chat.example', {useHttp: true})).toEqual({url: 'https://chat.example'});
  expect(fetch.mock.calls.map(([url]) => url)).toEqual(['http://chat.example', 'https://chat.example/']);
  fetch.mockRestore();
});
