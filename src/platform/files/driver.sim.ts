import {FileTree} from './file_tree';
import type {FilesDriver} from './index';
import {fileAddress} from './paths';

const tree = new FileTree<Uint8Array>((bytes) => bytes.length);
let nextWriteFailure: Error | undefined;
let isFull = false;

export const driver: FilesDriver = {
  documentDir: '/documents',
  cacheDir: '/cache',
  open: async () => {},
  kindOf: (path) => tree.kindOf(path),
  sizeOf: (path) => tree.sizeOf(path),
  list: (path) => tree.list(path),
  makeDir: (path) => tree.makeDir(path),
  remove: (path) => tree.remove(path),
  move: (from, to) => tree.move(from, to),
  async copy(from, to) {
    takeRoom(to);
    tree.copy(from, to);
  },
  readText: async (path) => textOf(tree.read(path)),
  readBytes: async (path) => tree.read(path),
  write,
  appendText: (path, text) => write(path, textOf(tree.find(path)) + text),
  async copyFromAddress(uri, to) {
    const [, text] = /^data:,(.*)/.exec(uri) ?? [];
    if (text === undefined) {
      throw new Error('The file does not exist.');
    }
    takeRoom(to);
    tree.write(to, new TextEncoder().encode(decodeURIComponent(text)));
  },
  displayUri: fileAddress,
};

/** Contents are read and written through `files` itself. */
export const control = {
  failNextWrite(error = new Error('No space left on device')) {
    nextWriteFailure = error;
  },
  /** Copies fail from now on. */
  fill() {
    isFull = true;
  },
  reset() {
    isFull = false;
    tree.remove('');
    nextWriteFailure = undefined;
  },
};

function takeRoom(path: string) {
  if (isFull) {
    throw new Error(`${path}: No space left on device`);
  }
}

async function write(path: string, content: string | Uint8Array) {
  const failure = nextWriteFailure;
  nextWriteFailure = undefined;
  if (failure) {
    throw failure;
  }
  tree.write(path, typeof content === 'string' ? new TextEncoder().encode(content) : content);
}

function textOf(bytes: Uint8Array = new Uint8Array()): string {
  return new TextDecoder().decode(bytes);
}
