/**
 * The contents of picked and downloaded files, which lie in the page's own file system, and a list of what they are
 * called. Only there does a deletion take the bytes away at once: a database keeps them, often until the app is opened
 * again.
 */

import {uuidV4} from '@/platform/crypto';
import {oneByOne} from '@/utils/in_order';
import {logWarning} from '@/utils/log';

/** No file system takes longer names. */
const MAX_NAME = 255;
const LIST = 'list_of_files';

const inTurn = oneByOne();
let storedList = '[]';

/** The paths of the files, each with the name of its content. */
export async function readList(): Promise<Array<[string, string]>> {
  const root = await navigator.storage.getDirectory();
  try {
    storedList = await (await (await root.getFileHandle(LIST)).getFile()).text();
    return JSON.parse(storedList);
  } catch {
    return [];
  }
}

export function storeList(paths: ReadonlyArray<readonly [string, string]>): Promise<void> {
  const list = JSON.stringify(paths);
  return inTurn(async () => {
    if (list === storedList) {
      return;
    }
    const root = await navigator.storage.getDirectory();
    if (paths.length > 0) {
      const file = await (await root.getFileHandle(LIST, {create: true})).createWritable();
      await file.write(list);
      await file.close();
    } else {
      // A full disk allows this, too.
      await root.removeEntry(LIST);
    }
    storedList = list;
  });
}

/** Gives all contents with their names. One that cannot be read is left out: the app must start all the same. */
export async function openContents(): Promise<Array<[Blob, string]>> {
  // This must not make the folder: on a full device that fails, and the app would not start.
  const folder = await openFolder().catch((error: DOMException) => {
    if (error.name !== 'NotFoundError') {
      throw error;
    }
  });
  const reading: Array<Promise<Array<[Blob, string]>>> = [];
  for await (const handle of folder?.values() ?? []) {
    if (handle instanceof FileSystemFileHandle) {
      reading.push(read(handle));
    }
  }
  return (await Promise.all(reading)).flat();
}

/**
 * Gives the stored content with its name, or nothing where the browser cannot write this way: Safari can from version
 * 26 on. It takes a stream, because Chromium makes no large blob on a device with little room left.
 */
export async function storeContent({body, headers}: Response): Promise<[Blob, string] | undefined> {
  if (!('createWritable' in FileSystemFileHandle.prototype)) {
    return undefined;
  }
  const id = uuidV4();
  const name = `${id} ${encodeURIComponent(headers.get('Content-Type') ?? '')}`;
  const folder = await openFolder({create: true});
  const handle = await folder.getFileHandle(name.length > MAX_NAME ? id : name, {create: true});
  try {
    const file = await handle.createWritable();
    await (body ? body.pipeTo(file) : file.close());
  } catch (error) {
    await folder.removeEntry(handle.name);
    throw error;
  }
  const [stored] = await read(handle);
  return stored;
}

export async function deleteContent(name: string): Promise<void> {
  await (await openFolder()).removeEntry(name);
}

async function openFolder(options?: FileSystemGetDirectoryOptions) {
  return (await navigator.storage.getDirectory()).getDirectoryHandle('files', options);
}

async function read(handle: FileSystemFileHandle): Promise<Array<[Blob, string]>> {
  try {
    const [, type = ''] = handle.name.split(' ');
    const file = await handle.getFile();
    return [[file.slice(0, file.size, decodeURIComponent(type)), handle.name]];
  } catch (error) {
    logWarning('A file could not be read', error);
    return [];
  }
}
