import type {ChatServer} from '@chat_server/server';
import {eventually} from '@test/eventually';
import {logged} from '@test/log';
import {signedInServer} from '@test/signed_in_server';

import {addFilesToDraft} from '@/actions/local/draft';
import {inDraftOrder} from '@/actions/local/draft_change';
import {getDraft} from '@/database/queries/draft';
import {SnackBarStore} from '@/managers/snack_bar';
import {files} from '@/platform/files';
import {driver} from '@/platform/http/driver';
import {testDevice} from '@/platform/testing';
import {getErrorMessage} from '@/utils/errors';
import {getPickedFilesFolder} from '@/utils/file/cache';
import {keepPickedFiles} from '@/utils/file/picked';
import {extractFileInfo, getUploadErrorMessage} from '@/utils/file/upload';
import {getIntlShape} from '@/utils/intl';
import {delay} from '@/utils/promises';

import {DraftEditPostUploadManager as manager, failInterruptedUploads, removeAttachment} from './draft_uploads';

const UPLOAD = 'POST /api/v4/files';
const CONTENT = 'All of the minutes';

async function aDraftWithFile() {
  const {serverUrl, database, server} = await signedInServer();
  await files.writeText('/picked', CONTENT);
  const [file] = await keepPickedFiles(serverUrl, [{uri: '/picked', fileName: 'minutes.txt'}]);
  await addFilesToDraft(serverUrl, 'channel', '', [file]);
  const stored = async () => (await getDraft(database, 'channel', ''))?.files[0];
  const start = () => manager.prepareUpload(serverUrl, file, 'channel', '');
  return {serverUrl, server, file, stored, start};
}

type Draft = Awaited<ReturnType<typeof aDraftWithFile>>;

const once = {times: 1};

test.each<[string, (server: ChatServer) => unknown, RegExp]>([
  ['a refusal', (server) => server.answerWith(413, UPLOAD, {...once, message: 'Too large'}), /^Too large$/],
  ["a proxy's refusal", (server) => server.answerByProxy(413, UPLOAD, once), /doesn't accept the file/],
  ["a proxy's page", (server) => server.answerByProxy(200, UPLOAD, once), /broke off/],
  ['an answer without a file', (server) => server.answerWith(201, UPLOAD, {...once, body: {}}), /broke off/],
  ['a broken line', (server) => server.drop(UPLOAD, once), /broke off/],
])('after %s the file has failed, and a retry uploads all of it', async (_name, spoil, words) => {
  const {serverUrl, server, file, stored, start} = await aDraftWithFile();
  const onError = jest.fn();
  spoil(server);
  start();
  manager.registerErrorHandler(file.clientId ?? '', onError);
  await eventually(async () => expect((await stored())?.failed).toBe(true));
  const told = onError.mock.calls.map(([text, name]) => getUploadErrorMessage(getIntlShape('en'), text, name));
  expect(told).toEqual([expect.stringMatching(words)]);
  expect(logged()).toMatch(/Uploading a file failed/);

  const release = server.stall(UPLOAD);
  manager.retry(serverUrl, {...file, failed: true, bytesRead: 7}, 'channel', '');
  await eventually(async () => expect((await stored())?.failed).toBe(false));
  release();
  await eventually(async () => expect((await stored())?.id).toBeDefined());
  const uploaded = await stored();
  expect(uploaded).toMatchObject({name: 'minutes.txt', clientId: file.clientId, localPath: file.localPath});
  expect(uploaded?.failed).toBeFalsy();
  expect(server.state.files.require(uploaded?.id ?? '').bytes.toString()).toBe(CONTENT);
});

test('an upload that a restart cut off counts as failed; a running one survives that check and the background', async () => {
  const {serverUrl, server, stored, start} = await aDraftWithFile();
  await failInterruptedUploads(serverUrl, 'channel', '');
  expect((await stored())?.failed).toBe(true);

  const release = server.stall(UPLOAD);
  start();
  testDevice.appState.set('background');
  await failInterruptedUploads(serverUrl, 'channel', '');
  expect((await stored())?.failed).toBeFalsy();
  release();
  await eventually(async () => expect((await stored())?.id).toBeDefined());
});

test('a file counts as uploading until its draft has the id, which the background does not take away', async () => {
  const {serverUrl, file, stored, start} = await aDraftWithFile();
  const upload = jest.spyOn(driver, 'upload').mockClear();
  let goOn = () => {};
  const otherWork = inDraftOrder(serverUrl, 'channel', '', () => new Promise<void>((resolve) => (goOn = resolve)));
  start();
  await eventually(() => expect(upload).toHaveBeenCalled());
  await upload.mock.results[0].value;
  await delay(0);
  expect(manager.isUploading(file.clientId)).toBe(true);

  testDevice.appState.set('background');
  goOn();
  await otherWork;
  await eventually(() => expect(manager.isUploading(file.clientId)).toBe(false));
  expect((await stored())?.id).toBeDefined();
});

test('removing a file ends its upload silently, and deletes its copy and the empty draft', async () => {
  const {serverUrl, server, file, stored, start} = await aDraftWithFile();
  const onError = jest.fn();
  server.stall(UPLOAD);
  start();
  manager.registerErrorHandler(file.clientId ?? '', onError);
  await server.waitForRequest(UPLOAD);
  await removeAttachment(serverUrl, 'channel', '', file);
  expect([manager.isUploading(file.clientId), files.exists(file.localPath ?? ''), await stored()]).toEqual([
    false,
    false,
    undefined,
  ]);
  expect(onError).not.toHaveBeenCalled();
});

test('a picked file that does not fit on the device has failed, the reason is told, and a retry copies and uploads it', async () => {
  const {serverUrl, database, server} = await signedInServer();
  const uri = `data:,${CONTENT}`;
  const [file] = extractFileInfo([{uri, fileName: '../photo.jpg', fileSize: 7}]);
  const stored = async () => (await getDraft(database, 'channel', ''))?.files[0];
  testDevice.files.fill();
  await addFilesToDraft(serverUrl, 'channel', '', [file]);
  manager.prepareUpload(serverUrl, file, 'channel', '');
  await eventually(async () => expect(await stored()).toMatchObject({localPath: uri, failed: true}));
  expect(getErrorMessage(SnackBarStore.get()?.error, getIntlShape('en'))).toMatch(/no storage left/);

  testDevice.files.reset();
  manager.retry(serverUrl, file, 'channel', '');
  await eventually(async () => expect(await stored()).toMatchObject({id: expect.any(String), name: 'photo.jpg'}));
  expect(server.state.files.all().map(({bytes}) => bytes.toString())).toEqual([CONTENT]);
});

test('a file that is removed while it is being copied leaves nothing behind', async () => {
  const {serverUrl, server} = await signedInServer();
  await files.writeText('/camera', CONTENT);
  const [file] = extractFileInfo([{uri: '/camera'}]);
  const copying = jest.spyOn(files, 'keepCopy');
  manager.prepareUpload(serverUrl, file, 'channel', '');
  await removeAttachment(serverUrl, 'channel', '', file);
  await copying.mock.results[0].value;
  await eventually(() => expect(files.list(getPickedFilesFolder(serverUrl))).toEqual([]));
  expect(server.requests.filter((request) => request.startsWith(UPLOAD))).toEqual([]);
});

test.each([
  {name: 'is removed', end: ({serverUrl, file}: Draft) => removeAttachment(serverUrl, 'channel', '', file)},
  {name: 'is started anew', end: async ({start}: Draft) => start()},
])('the bytes of a file that $name stop flowing', async ({end}) => {
  const upload = jest.spyOn(driver, 'upload').mockClear();
  const draft = await aDraftWithFile();
  draft.server.stall(UPLOAD);
  draft.start();
  await draft.server.waitForRequest(UPLOAD);
  await end(draft);
  expect(upload.mock.calls[0][0].signal.aborted).toBe(true);
});

test("an edited post's upload reports to its screen and leaves the draft alone", async () => {
  const {serverUrl, file, stored} = await aDraftWithFile();
  const outcome = await new Promise((resolve) =>
    manager.prepareUpload(serverUrl, file, 'channel', '', {updateFileCallback: resolve}),
  );
  expect(outcome).toMatchObject({id: expect.any(String), clientId: file.clientId});
  expect(await stored()).toEqual(file);
});
