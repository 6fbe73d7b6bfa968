import {startDetached} from '@/utils/detached';

import {blobAddress, keepContent, openStore, save, tree, writeBlob} from './browser_store';
import type {Change} from './file_tree';
import type {FilesDriver} from './index';
import {fileAddress} from './paths';

export const driver: FilesDriver = {
  documentDir: '/documents',
  cacheDir: '/cache',
  open: openStore,
  kindOf: (path) => tree.kindOf(path),
  sizeOf: (path) => tree.sizeOf(path),
  list: (path) => tree.list(path),
  makeDir: (path) => saveSoon(tree.makeDir(path)),
  remove: (path) => saveSoon(tree.remove(path)),
  move: (from, to) => saveSoon(tree.move(from, to)),
  copy: async (from, to) => saveSoon(tree.copy(from, to)),
  readText: (path) => tree.read(path).text(),
  readBytes: async (path) => new Uint8Array(await tree.read(path).arrayBuffer()),
  write: (path, content) => writeBlob(path, new Blob([content.slice()])),
  appendText: (path, text) => writeBlob(path, new Blob([tree.find(path) ?? '', text])),
  async copyFromAddress(uri, to) {
    if (!/^(blob|data):/.test(uri)) {
      throw new Error('The file does not exist.');
    }
    await keepContent(to, await fetch(uri));
  },
  displayUri: (path) => blobAddress(path) ?? fileAddress(path),
};

function saveSoon(changes: Change<Blob>[]) {
  startDetached(save(changes), 'Saving files');
}
