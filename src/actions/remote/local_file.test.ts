import {signedInServer} from '@test/signed_in_server';

import {files} from '@/platform/files';

import {ensureLocalFile} from './local_file';

async function aServerWithFile() {
  const {serverUrl, server} = await signedInServer();
  const file = server.addFile('50% off.txt', Buffer.from('Prices'), {user_id: 'user'});
  return {server, ensure: () => ensureLocalFile(serverUrl, {...file, localPath: '/cache/gone.txt'})};
}

test('callers share one download, which outlasts the cancel of one of them and is kept', async () => {
  const {server, ensure} = await aServerWithFile();
  const [first, second] = [ensure(), ensure()];
  first.cancel();
  await expect(first).rejects.toThrow('cancelled');
  expect(await files.readText(await second)).toBe('Prices');
  expect(await ensure()).toBe(await second);
  expect(server.requests).toHaveLength(1);
});

test('a cancelled or refused download leaves nothing that passes for the file', async () => {
  const {server, ensure} = await aServerWithFile();
  server.answerWith(403, undefined, {times: 1});
  await expect(ensure()).rejects.toThrow('403');

  const cancelled = ensure();
  cancelled.cancel();
  const next = ensure();
  await expect(cancelled).rejects.toThrow('cancelled');
  expect(await files.readText(await next)).toBe('Prices');
});
