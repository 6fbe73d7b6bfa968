import {files} from '@/platform/files';

import {writeLine} from '../log';
import {extractFileInfo} from './upload';

test('picked files are described in order, and those that cannot be read are left out', async () => {
  const log = jest.fn();
  writeLine.fill(log);
  const onDevice = `${files.cacheDir}/notes.txt`;
  await files.writeText(onDevice, 'hello');

  const described = extractFileInfo([
    {uri: ''},
    {uri: onDevice},
    {uri: `${files.cacheDir}/gone.txt`},
    {uri: 'content://7', fileName: 'Beach.JPG', fileSize: 9, type: 'image/jpeg'},
  ]);

  expect(described).toMatchObject([
    {localPath: onDevice, name: 'notes.txt', size: 5, mime_type: 'text/plain'},
    {localPath: 'content://7', name: 'Beach.JPG', extension: 'jpg', size: 9, mime_type: 'image/jpeg'},
  ]);
  expect(log).toHaveBeenCalledTimes(2);
});
