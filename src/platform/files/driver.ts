import {Directory, File, Paths} from 'expo-file-system';

import {deviceBridge} from '@/platform/device_bridge';

import type {FileKind, FilesDriver} from './index';
import {fileAddress, plainPath} from './paths';

export const driver: FilesDriver = {
  documentDir: plainPath(decodeURIComponent(Paths.document.uri)),
  cacheDir: plainPath(decodeURIComponent(Paths.cache.uri)),
  open: async () => {},
  kindOf,
  sizeOf: (path) => entryAt(path).size ?? 0,
  list: (path) =>
    folderAt(path)
      .list()
      .map((entry) => entry.name),
  makeDir: (path) => folderAt(path).create({intermediates: true, idempotent: true}),
  remove: (path) => entryAt(path).delete(),
  move: (from, to) => entryAt(from).moveSync(entryAt(to, kindOf(from)), {overwrite: true}),
  // Not `copySync`: a long video would hold up the whole app.
  copy: (from, to) => entryAt(from).copy(entryAt(to, kindOf(from)), {overwrite: true}),
  readText: (path) => fileAt(path).text(),
  readBytes: (path) => fileAt(path).bytes(),
  write: async (path, content) => fileAt(path).write(content),
  appendText: async (path, text) => fileAt(path).write(text, {append: true}),
  copyFromAddress: (uri, to) => deviceBridge?.copyFrom(uri, to) ?? new File(uri).copy(fileAt(to), {overwrite: true}),
  displayUri: fileAddress,
};

function kindOf(path: string): FileKind | undefined {
  const {exists, isDirectory} = Paths.info(fileAddress(path));
  if (!exists) {
    return undefined;
  }
  return isDirectory ? 'folder' : 'file';
}

function entryAt(path: string, kind = kindOf(path)): File | Directory {
  return kind === 'folder' ? folderAt(path) : fileAt(path);
}

function fileAt(path: string): File {
  return new File(fileAddress(path));
}

function folderAt(path: string): Directory {
  return new Directory(fileAddress(path));
}
