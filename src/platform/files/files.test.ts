import {strFromU8, unzipSync} from 'fflate';

import {documents} from '@/platform/documents';
import {testDevice} from '@/platform/testing';

import {files} from './index';

beforeEach(() => testDevice.reset());

test('a folder is measured, moved and removed with its content, and without its neighbour of a longer name', async () => {
  await files.writeText('/cache/a/one', 'é');
  await files.appendText('file:///cache/a/deep/two', '12');
  await files.appendText('/cache//a/deep/two', '3');
  await files.writeText('/cache/ab/other', 'kept');
  expect(files.info('/cache/a/')).toMatchObject({exists: true, isDirectory: true, size: 5});

  files.move('/cache/a', '/cache/b');
  expect(await files.readText('/cache/b/deep/two')).toBe('123');
  files.deleteCacheFolder('b');
  expect(files.list('/cache')).toEqual(['ab']);
});

test.each(['', '..', '../documents', 'a/..'])('"%s" is not taken for a cache folder', (name) => {
  expect(() => files.deleteCacheFolder(name)).toThrow('Not the name');
});

test.each([
  ['report #3.pdf', 'report #3.pdf'],
  ['../../databases/app.db', 'app.db'],
  ['..\\up.txt', 'up.txt'],
  ['..', 'file'],
])('copies of "%s" are kept apart, inside their folder, as "%s"', async (name, kept) => {
  await files.writeText('/picked/x', 'content');
  const copies = await Promise.all([1, 2].map(() => files.keepCopy('file:///picked/x', name, '/cache/picked')));
  expect(copies).toEqual(files.list('/cache/picked').map((folder) => `/cache/picked/${folder}/${kept}`));
  expect(await files.readText(copies[1])).toBe('content');
});

test('a copy that fails leaves nothing behind', async () => {
  await expect(files.keepCopy('content://gone', 'a.txt', '/cache/picked')).rejects.toThrow();
  expect(files.list('/cache/picked')).toEqual([]);
});

test('an address for display is encoded once, and a web address is left alone', () => {
  expect(files.displayUri('file:///cache/20% #3.png')).toBe('file:///cache/20%25%20%233.png');
  expect(files.displayUri('https://a.test/b c')).toBe('https://a.test/b c');
});

test('an archive holds its files by name, and there is none when one is missing', async () => {
  await files.writeText('/documents/logs/1.log', 'line');
  const archive = await documents.createZipFile(['/documents/logs/1.log']);
  expect(strFromU8(unzipSync(await files.readBytes(archive))['1.log'])).toBe('line');
  expect(await documents.createZipFile(['/documents/logs/1.log', '/missing'])).toBe('');
});
