import {type IndexedStore, openIndexedStore} from '@/platform/indexed_store';
import {startDetached} from '@/utils/detached';

import {deleteContent, openContents, readList, storeContent, storeList} from './browser_contents';
import {type Change, type Entry, FileTree, FOLDER} from './file_tree';
import {folderOf} from './paths';

/** Only the handles of the blobs are in memory, so everything but reading a content answers at once. */
export const tree = new FileTree<Blob>((blob) => blob.size);

export const SVG_TYPE = 'image/svg+xml';
export const SVG_MARK = '#svg';

/** Kept by content, so that a moved file keeps its address and its picture stays on the screen. */
const addresses = new Map<Blob, string>();
/** The names of the contents that lie outside the database. Moved and copied files share theirs. */
let names = new Map<Blob, string>();
let store: IndexedStore<Entry<Blob>> | undefined;
/** The paths that the database has or had. */
const databasePaths = new Set<string>();

export async function openStore(): Promise<void> {
  const [opened, contents, list] = await Promise.all([
    openIndexedStore<Entry<Blob>>('files'),
    openContents(),
    readList(),
  ]);
  const entries = await opened.entries();
  entries.forEach(([path]) => databasePaths.add(path));
  tree.apply(entries);
  // A full disk may have kept the folders around them from being stored.
  entries.forEach(([path]) => tree.makeDir(folderOf(path)));
  // An earlier release noted the names of its contents in the database. They stay there: if it is put back, it deletes
  // all contents that the database does not name.
  const noted = entries.filter(([, entry]) => typeof entry === 'string' && entry !== FOLDER);
  names = new Map(contents);
  const byName = new Map<unknown, Blob>(contents.map(([content, name]) => [name, content]));
  // If the page was closed during a change, a path may have lost its content, or a content its path. And an earlier
  // release of the page, which may have been put back for a while, knows only the files in the database: it may have
  // deleted a folder and left the others behind.
  const find = (path: string, name: unknown) => (tree.kindOf(folderOf(path)) ? byName.get(name) : undefined);
  tree.apply([...list, ...noted].map(([path, name]) => [path, find(path, name)]));
  store = opened;
  const lost = noted.filter(([path]) => !tree.find(path));
  startDetached(save(lost.map(([path]) => [path, undefined])), 'Saving the list of files');
}

/** Stores changes of the tree, so that they survive a reload of the page. */
export async function save(changes: Change<Blob>[]): Promise<void> {
  if (!store) {
    throw new Error('The files have not been opened.');
  }
  forgetContents();
  // The database is not touched for a path that it never had: even a deletion would leave the path in its files.
  const ofDatabase = changes
    .map(([path, entry]) => [path, entry instanceof Blob && names.has(entry) ? undefined : entry] as const)
    .filter(([path, entry]) => entry || databasePaths.has(path));
  ofDatabase.forEach(([path]) => databasePaths.add(path));
  await Promise.all([ofDatabase.length > 0 && store.write(ofDatabase), saveList()]);
}

function saveList(): Promise<void> {
  const list = tree.files().map(([path, content]) => [path, names.get(content)] as const);
  return storeList(list.filter((entry): entry is [string, string] => entry[1] !== undefined));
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

/** The file's address in a browser. A picture is told by its content, but an SVG by `SVG_MARK` at the address's end. */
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
 * An address for the content by which none of its script can run. The address has the page's origin: in a tab of its
 * own, an HTML, SVG or other XML file would act as the app. So only recordings keep their type, without which Safari
 * before 18 does not play them.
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
  const kept = addresses.size + names.size > 0 ? new Set(tree.files().map(([, content]) => content)) : undefined;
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
