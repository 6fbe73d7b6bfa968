import {aFile} from '@test/fixtures';

import {files} from '@/platform/files';

import {deleteFileCache, getAllFilesInCachesDirectory, getLocalFilePathFromFile} from './cache';

test.each([
  [{name: 'report.pdf', extension: 'pdf'}, 'abc123/report.pdf'],
  [{name: 'a.tar.gz', extension: ''}, 'abc123/a.tar.gz'],
  [{name: 'notes', extension: '', mime_type: 'text/plain'}, 'abc123/notes.txt'],
  [{name: 'notes', extension: '', mime_type: 'application/octet-stream'}, 'abc123/notes'],
  [{name: '../../databases/app.db', extension: 'db'}, 'abc123/app.db'],
  [{name: '..', extension: ''}, 'abc123/abc123'],
  [{id: '../abc', name: '', extension: '/../x'}, 'abc/abc.x'],
  [{name: `${'ế'.repeat(100)}.pdf`, extension: 'pdf'}, `abc123/${'ế'.repeat(66)}.pdf`],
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
