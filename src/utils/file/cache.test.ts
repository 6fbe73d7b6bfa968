import {aFile} from '@test/fixtures';

import {files} from '@/platform/files';

import {deleteFileCache, getAllFilesInCachesDirectory, getLocalFilePathFromFile} from './cache';

test.each([
  [{name: 'report.pdf', extension: 'pdf'}, 'report-abc123.pdf'],
  [{name: 'a.tar.gz', extension: ''}, 'a.tar-abc123.gz'],
  [{name: 'notes', extension: '', mime_type: 'text/plain'}, 'notes-abc123.txt'],
  [{name: 'notes', extension: ''}, 'notes-abc123'],
  [{name: '../../databases/app.db', extension: 'db'}, 'abc123.db'],
  [{id: '../abc', name: '', extension: '/../x'}, 'abc'],
])('the file %j is kept as %p', (fields, fileName) => {
  const file = aFile({id: 'abc123', mime_type: '', ...fields});
  expect(getLocalFilePathFromFile('s', file)).toBe(`${files.cacheDir}/cw/Files/${fileName}`);
});

test("clearing a server's cache leaves the other servers' files", async () => {
  for (const serverUrl of ['one', 'two']) {
    await files.writeText(getLocalFilePathFromFile(serverUrl, aFile()), 'four');
  }
  deleteFileCache('one');
  expect(['one', 'two'].map(getAllFilesInCachesDirectory)).toMatchObject([{totalSize: 0}, {totalSize: 4}]);
});
