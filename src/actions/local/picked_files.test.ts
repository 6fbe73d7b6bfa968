import {eventually} from '@test/eventually';
import {storeRows} from '@test/server_database';
import {signedInServer} from '@test/signed_in_server';

import {addFilesToDraft} from '@/actions/local/draft';
import {createPost} from '@/actions/remote/post_create';
import {getFileById} from '@/database/queries/file';
import {files} from '@/platform/files';
import {getAllFilesInCachesDirectory, getLocalFilePathFromFile, getPickedFilesFolder} from '@/utils/file/cache';

import {deleteUnusedDownloads, deleteUnusedPickedFiles} from './picked_files';

async function aCopy(serverUrl: string, name: string) {
  const localPath = `${getPickedFilesFolder(serverUrl)}/${name}/${name}.txt`;
  await files.writeText(localPath, 'text');
  return localPath;
}

test('the copy of a sent file goes where the user can delete it', async () => {
  const {serverUrl, server, database} = await signedInServer();
  const localPath = await aCopy(serverUrl, 'sent');
  const file = {...server.addFile('sent.txt', 'text'), localPath};
  await createPost(serverUrl, {channel_id: 'channel', root_id: '', message: ''}, [file]);
  await eventually(async () => {
    expect(files.list(getPickedFilesFolder(serverUrl))).toEqual([]);
    expect(getAllFilesInCachesDirectory(serverUrl).totalSize).toBe(4);
    expect(await files.readText((await getFileById(database, file.id ?? ''))?.localPath ?? '')).toBe('text');
  });
});

test('of the copies that an earlier run has left, only those of drafts and unsent messages stay', async () => {
  const {serverUrl, server} = await signedInServer();
  const [draft, unsent] = [await aCopy(serverUrl, 'draft'), await aCopy(serverUrl, 'unsent')];
  await aCopy(serverUrl, 'forgotten');
  const file = (name: string, localPath: string) => ({...server.addFile(name, 'text'), localPath});
  await addFilesToDraft(serverUrl, 'channel', '', [file('draft.txt', draft)]);
  server.answerWith(500, 'POST');
  await createPost(serverUrl, {channel_id: 'channel', root_id: '', message: ''}, [file('unsent.txt', unsent)]);
  await deleteUnusedPickedFiles(serverUrl);
  expect(files.list(getPickedFilesFolder(serverUrl)).sort()).toEqual(['draft', 'unsent']);
});

test('a download goes at the next start if its message is not stored any more', async () => {
  const {serverUrl, database} = await signedInServer();
  const film = {name: 'film.mp4', extension: 'mp4', size: 4, mime_type: 'video/mp4'};
  await storeRows(database.table('File'), {id: 'known', postId: 'post', name: film.name});
  const paths = ['known', 'deleted'].map((id) => getLocalFilePathFromFile(serverUrl, {...film, id}));
  await Promise.all(paths.map((path) => files.writeText(path, 'Film')));
  await deleteUnusedDownloads(serverUrl);
  expect(paths.map((path) => files.exists(path))).toEqual([true, false]);
});
