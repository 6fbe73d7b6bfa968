import {signedInServer} from '@test/signed_in_server';

import {executeCommand} from './command';

test.each([
  {typed: '/AWAY ', sent: '/away '},
  {typed: '/Me  Is Here ', sent: '/me Is Here'},
  {typed: '/ME\tIs Here', sent: '/me Is Here'},
  {typed: '/remind \u2014list', sent: '/remind --list'},
  {typed: '/CODE\n  If (A)\n    B\n', sent: '/code\n  If (A)\n    B\n'},
])('$typed keeps what its command needs', async ({typed, sent}) => {
  const {serverUrl, server} = await signedInServer();
  await executeCommand(serverUrl, typed, 'channel');
  expect(server.received.map(({body}) => body)).toEqual([expect.objectContaining({command: sent})]);
});
