import {type IndexedStore, openIndexedStore} from '@/platform/indexed_store';

import {type Change, type Entry, FileTree} from './file_tree';

/** Only the handles of the blobs are in memory, so everything but reading a content answers at once. */
export const tree = new FileTree<Blob>((blob) => blob.size);

export const SVG_TYPE = 'image/svg+xml';
export const SVG_MARK = '#svg';

/** Kept by content, so that a moved file keeps its address and its picture stays on the screen. */
const addresses = new Map<Blob, string>();
let store: IndexedStore<Entry<Blob>> | undefined;

export async function openStore(): Promise<void> {
  const opened = await openIndexedStore<Entry<Blob>>('files');
  tree.apply(await opened.entries());
  store = opened;
}

/** Stores changes of the tree, so that they survive a reload of the page. */
export async function save(changes: Change<Blob>[]): Promise<void> {
  if (!store) {
    throw new Error('The files have not been opened.');
  }
  if (changes.length > 0) {
    forgetAddresses();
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

/** Its address in a browser. Pictures are told by their content, but that of an SVG ends in `SVG_MARK`. */
export function blobAddress(path: string): string | undefined {
  const blob = tree.find(path);
  if (!blob) {
    return undefined;
  }
  const address = addresses.get(blob) ?? harmlessAddress(blob);
  addresses.set(blob, address);
  return blob.type.startsWith('image/svg') ? address + SVG_MARK : address;
}

/**
 * The address has the page's origin: in a tab of its own, an HTML, SVG or other XML file would run its script as the app.
 * So only recordings keep their type, without which Safari before 18 does not play them.
 */
export function harmlessAddress(content: Blob): string {
  const [type] = /^(audio|video)\/[\w.-]+(?=;|$)/.exec(content.type) ?? ['application/octet-stream'];
  return URL.createObjectURL(content.slice(0, content.size, type));
}

/** A data address does not have the page's origin, so only here an SVG may have its type. */
export async function svgAddress(svg: Blob): Promise<string> {
  return `data:${SVG_TYPE},${encodeURIComponent(await svg.text())}`;
}

function forgetAddresses() {
  const kept = addresses.size > 0 ? tree.contents() : undefined;
  for (const [blob, address] of addresses) {
    if (!kept?.has(blob)) {
      URL.revokeObjectURL(address);
      addresses.delete(blob);
    }
  }
}
