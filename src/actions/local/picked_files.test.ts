import {eventually} from '@test/eventually';
import {signedInServer} from '@test/signed_in_server';

import {addFilesToDraft} from '@/actions/local/draft';
import {createPost} from '@/actions/remote/post_create';
import {getFileById} from '@/database/queries/file';
import {files} from '@/platform/files';
import {getAllFilesInCachesDirectory, getPickedFilesFolder} from '@/utils/file/cache';

import {deleteUnusedPickedFiles} from './picked_files';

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
