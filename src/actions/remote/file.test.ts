import {signedInServer} from '@test/signed_in_server';

import {files} from '@/platform/files';

import {buildAbsoluteUrl, buildFilePreviewUrl, buildFileUrl, downloadFile, uploadFile} from './file';

test('addresses lead to the server, and are empty for an unknown one', async () => {
  const {serverUrl} = await signedInServer();
  expect([
    buildAbsoluteUrl(serverUrl, '/logo.png'),
    buildAbsoluteUrl(serverUrl, 'https://example.com/logo.png'),
    buildFileUrl(serverUrl, 'f1'),
    buildFilePreviewUrl(serverUrl, 'f1', 7),
    buildFileUrl('https://unknown.example.com', 'f1'),
  ]).toEqual([
    `${serverUrl}/logo.png`,
    'https://example.com/logo.png',
    `${serverUrl}/api/v4/files/f1`,
    `${serverUrl}/api/v4/files/f1/preview?7`,
    '',
  ]);
});

test('a download carries the session, and takes a file URL as its destination', async () => {
  const {serverUrl, server} = await signedInServer();
  const file = server.addFile('notes.txt', 'Five!', {id: 'notes'});
  const path = `${files.cacheDir}/notes.txt`;
  await downloadFile(serverUrl, file, `file://${path}`);
  expect(await files.readText(path)).toBe('Five!');
});

test('an upload that cannot start says so at once', async () => {
  const {serverUrl} = await signedInServer();
  expect(uploadFile(serverUrl, {}, 'channel')).toEqual({error: new Error('file does not have local path defined')});
});
