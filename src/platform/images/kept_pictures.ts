/**
 * Keeps fetched pictures on the device, so that they show after a reload and without a network. They are files of the
 * page's own file system, with a folder for each server: only there does a deletion take the bytes away at once. A
 * database of the browser, and its cache for pages, leave them in the profile until the app is opened again.
 */

import {base64url, sha256} from '@/platform/crypto';
import {oneByOne} from '@/utils/in_order';

import {mayKeepPicture} from './may_keep';

/** For the pictures of all servers together. */
const MAX_BYTES = 200_000_000;

const inTurn = oneByOne();
/** How many bytes still fit in, until `makeRoomFor` counts again. */
let room = 0;
let opening: Promise<FileSystemDirectoryHandle> | undefined;

export async function findKept(folder: string, uri: string): Promise<File | undefined> {
  try {
    const kept = await (await (await openPictures()).getDirectoryHandle(folder)).getFileHandle(nameFor(uri));
    const file = await kept.getFile();
    // Gives a copy, since the file may be written again or dropped. A page that was closed too soon left an empty file.
    return file.size > 0 ? new File([await file.arrayBuffer()], '', {lastModified: file.lastModified}) : undefined;
  } catch {
    return undefined;
  }
}

/** Keeping a picture again makes it the last to be dropped. */
export function keep(folder: string, uri: string, picture: Blob): Promise<void> {
  return inTurn(async () => {
    if (!(await mayKeepPicture(folder, uri))) {
      return;
    }
    if (room < picture.size) {
      room = await makeRoomFor(picture.size);
    }
    if (room < picture.size) {
      return;
    }
    const place = await (await openPictures()).getDirectoryHandle(folder, {create: true});
    const file = await (await place.getFileHandle(nameFor(uri), {create: true})).createWritable();
    await file.write(picture);
    await file.close();
    room -= picture.size;
  });
}

export function drop(folder: string, uri: string): Promise<void> {
  return inTurn(async () => {
    const place = await (await openPictures()).getDirectoryHandle(folder);
    await place.removeEntry(nameFor(uri));
  });
}

export function deleteAllOf(folder: string): Promise<void> {
  return inTurn(async () => {
    const pictures = await openPictures();
    await pictures.removeEntry(folder, {recursive: true}).catch((error: DOMException) => {
      if (error.name !== 'NotFoundError') {
        throw error;
      }
    });
  });
}

/** Drops what nobody has looked at for longest, if there is too much for one more, and tells how much fits in. */
async function makeRoomFor(size: number): Promise<number> {
  const {usage = 0, quota = 0} = await navigator.storage.estimate();
  const free = quota - usage;
  const roomAtLeast = Math.min(MAX_BYTES, free) - usage;
  if (roomAtLeast >= size) {
    return roomAtLeast;
  }
  const kept = (await listAll()).sort((one, other) => one.file.lastModified - other.file.lastModified);
  let bytes = kept.reduce((sum, {file}) => sum + file.size, 0);
  // The app's messages need room, too: pictures take at most half of what is free.
  const limit = Math.min(MAX_BYTES, (bytes + free) / 2);
  if (size > limit / 2) {
    // One large picture is not worth the many faces that would have to go.
    return room;
  }
  for (const {folder, file} of kept) {
    // Drops somewhat more than it must, or each further picture would bring this about again.
    if (bytes + size <= 0.9 * limit) {
      break;
    }
    await folder.removeEntry(file.name);
    bytes -= file.size;
  }
  return limit - bytes;
}

async function listAll() {
  const found: Array<{folder: FileSystemDirectoryHandle; file: File}> = [];
  for await (const folder of (await openPictures()).values()) {
    if (folder instanceof FileSystemDirectoryHandle) {
      for await (const handle of folder.values()) {
        if (handle instanceof FileSystemFileHandle) {
          found.push({folder, file: await handle.getFile()});
        }
      }
    }
  }
  return found;
}

function openPictures() {
  return (opening ??= navigator.storage
    .getDirectory()
    .then((root) => root.getDirectoryHandle('pictures', {create: true})));
}

/** Addresses tell what somebody has read, and the names of deleted files may stay in the profile for a while. */
function nameFor(uri: string): string {
  return base64url(sha256(new TextEncoder().encode(uri)));
}
