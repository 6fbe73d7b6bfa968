import {type IndexedStore, openIndexedStore} from '@/platform/indexed_store';

import {type Change, type Entry, FileTree} from './file_tree';

/** Only the handles of the blobs are in memory, so everything but reading a content answers at once. */
export const tree = new FileTree<Blob>((blob) => blob.size);

const addresses = new Map<string, string>();
let store: IndexedStore<Entry<Blob>> | undefined;

export async function openStore(): Promise<void> {
  const opened = await openIndexedStore<Entry<Blob>>('files');
  tree.apply(await opened.entries());
  store = opened;
}

/** Makes changes of the tree outlive the page. */
export async function save(changes: Change<Blob>[]): Promise<void> {
  if (!store) {
    throw new Error('The files have not been opened.');
  }
  if (changes.length > 0) {
    changes.forEach(([path]) => forgetAddress(path));
    await store.write(changes);
  }
}

export async function writeBlob(path: string, blob: Blob): Promise<void> {
  const before = tree.find(path);
  try {
    await save(tree.write(path, blob));
  } catch (error) {
    if (tree.find(path) === blob) {
      tree.apply([[path, before]]);
    }
    throw error;
  }
}

export function blobAddress(path: string): string | undefined {
  const blob = tree.find(path);
  if (blob && !addresses.has(path)) {
    addresses.set(path, URL.createObjectURL(blob));
  }
  return addresses.get(path);
}

function forgetAddress(path: string) {
  const address = addresses.get(path);
  if (address) {
    URL.revokeObjectURL(address);
    addresses.delete(path);
  }
}
