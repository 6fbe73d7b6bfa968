import {signedInServer} from '@test/signed_in_server';

import {files} from '@/platform/files';
import {getLocalFilePathFromFile} from '@/utils/file/cache';

import {deleteProtectedFiles} from './file';

test.each([
  {rule: 'true', remains: false},
  {rule: 'false', remains: true},
])('where secure preview is "$rule", a file of the last run remains: $remains', async ({rule, remains}) => {
  const {serverUrl, server} = await signedInServer({config: {MobileEnableSecureFilePreview: rule}});
  const path = getLocalFilePathFromFile(serverUrl, server.addFile('report.pdf', 'text'));
  await files.writeText(path, 'text');
  await deleteProtectedFiles(serverUrl);
  expect(files.exists(path)).toBe(remains);
});
