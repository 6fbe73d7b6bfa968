import {type IndexedStore, openIndexedStore} from '@/platform/indexed_store';
import {startDetached} from '@/utils/detached';

import {deleteContent, openContents, storeContent} from './browser_contents';
import {type Change, FileTree, FOLDER} from './file_tree';
import {folderOf} from './paths';

/** Only the handles of the blobs are in memory, so everything but reading a content answers at once. */
export const tree = new FileTree<Blob>((blob) => blob.size);

export const SVG_TYPE = 'image/svg+xml';
export const SVG_MARK = '#svg';

/** Kept by content, so that a moved file keeps its address and its picture stays on the screen. */
const addresses = new Map<Blob, string>();
/** Of contents that lie outside the database, which has only these names. Moved and copied files share theirs. */
let names = new Map<Blob, string>();
let store: IndexedStore<Blob | string> | undefined;

/**
 * Stands before the path of a file whose content lies outside the database. If an earlier release of the page is put back,
 * it misses these files, and so takes them from the server. It would fail on their names.
 */
const OUTSIDE = 'outside:';

export async function openStore(): Promise<void> {
  const [opened, contents] = await Promise.all([openIndexedStore<Blob | string>('files'), openContents()]);
  const entries = await opened.entries();
  const byName = new Map(contents.map(([content, name]) => [name, content]));
  const found = entries.map(([key, entry]): Change<Blob> => [
    key.replace(OUTSIDE, ''),
    typeof entry === 'string' && entry !== FOLDER ? byName.get(entry) : entry,
  ]);
  names = new Map(contents);
  tree.apply(found);
  store = opened;
  // If the page was closed during a change, a name may have lost its content, or a content its name. An earlier release
  // deletes a folder without the files that it misses.
  const isLost = ([path, entry]: Change<Blob>) => !entry || (entry !== FOLDER && !tree.kindOf(folderOf(path)));
  await save(tree.apply(found.filter(isLost).map(([path]) => [path, undefined])));
  forgetContents();
}

/** Stores changes of the tree, so that they survive a reload of the page. */
export async function save(changes: Change<Blob>[]): Promise<void> {
  if (!store) {
    throw new Error('The files have not been opened.');
  }
  if (changes.length > 0) {
    forgetContents();
    await store.write(
      changes.flatMap(([path, entry]) => {
        const name = entry instanceof Blob ? names.get(entry) : undefined;
        return [[path, name ? undefined : entry] as const, [OUTSIDE + path, name] as const];
      }),
    );
  }
}

/** For all that users pick or download: once it is deleted, no byte of it is left on the device. */
export async function keepContent(path: string, content: Response): Promise<void> {
  const [blob, name] = (await storeContent(content)) ?? [await content.blob()];
  if (name) {
    names.set(blob, name);
  }
  if (!tree.kindOf(folderOf(path))) {
    forgetContents();
    throw new Error('The folder was deleted meanwhile, perhaps by a logout.');
  }
  await writeBlob(path, blob);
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

/** Deletes the contents that no file has any more, and their addresses. */
function forgetContents() {
  const kept = addresses.size + names.size > 0 ? tree.contents() : undefined;
  for (const [blob, address] of addresses) {
    if (!kept?.has(blob)) {
      URL.revokeObjectURL(address);
      addresses.delete(blob);
    }
  }
  for (const [blob, name] of names) {
    if (!kept?.has(blob)) {
      names.delete(blob);
      startDetached(deleteContent(name), 'Deleting a file');
    }
  }
}
