import {uuidV4} from '@/platform/crypto';

import {driver} from './driver';
import {folderOf, isPath, nameOf, plainPath} from './paths';

export {folderOf, nameOf};

/** Paths are plain texts, with or without "file://" in front, and never percent-encoded. */
interface Files {
  readonly documentDir: string;
  readonly cacheDir: string;
  exists(path: string): boolean;

  /** A folder's size is that of everything below it. */
  info(path: string): {exists: boolean; isDirectory: boolean; size: number; uri: string};

  /** The names in a folder; none when it is missing. */
  list(path: string): string[];

  /** Also makes missing parents. Does nothing if the folder exists. */
  makeDir(path: string): void;

  /** A file, or a folder with its content. Throws when something is left. */
  remove(path: string): void;

  /** Like every write, `move` and `copy` make the folders on the way and replace what is there. */
  move(from: string, to: string): void;
  copy(from: string, to: string): Promise<void>;
  readText(path: string): Promise<string>;
  readBytes(path: string): Promise<Uint8Array>;
  writeText(path: string, text: string): Promise<void>;
  writeBytes(path: string, bytes: Uint8Array): Promise<void>;
  appendText(path: string, text: string): Promise<void>;

  /**
   * Copies a picked or pasted file into a new folder below `folder`, under its name, and gives the copy's path. With
   * `moves`, a file that is the app's own is moved there.
   */
  keepCopy(uri: string, name: string, folder: string, options?: {moves: boolean}): Promise<string>;

  /** What pictures and players can load. Never store it: in a browser it dies with the page. */
  displayUri(path: string): string;

  /** `name` is that of a folder directly under `cacheDir`, which may be missing. */
  deleteCacheFolder(name: string): true;
}

export type FileKind = 'file' | 'folder';

/** Drivers get plain paths. The folder of a new file exists, and so does whatever is listed, measured or removed. */
export type FilesDriver = Pick<
  Files,
  | 'documentDir'
  | 'cacheDir'
  | 'list'
  | 'makeDir'
  | 'remove'
  | 'move'
  | 'copy'
  | 'readText'
  | 'readBytes'
  | 'appendText'
  | 'displayUri'
> & {
  open(): Promise<void>;
  kindOf(path: string): FileKind | undefined;
  sizeOf(path: string): number;
  write(path: string, content: string | Uint8Array): Promise<void>;

  /** Copies from an address that a picker or another app gave. */
  copyFromAddress(uri: string, to: string): Promise<void>;
};

export const files: Files = {
  documentDir: driver.documentDir,
  cacheDir: driver.cacheDir,
  exists: (path) => kindOf(path) !== undefined,
  info(path) {
    const kind = kindOf(path);
    return {
      exists: kind !== undefined,
      isDirectory: kind === 'folder',
      size: kind ? driver.sizeOf(plainPath(path)) : 0,
      uri: isPath(path) ? `file://${plainPath(path)}` : path,
    };
  },
  list: (path) => (kindOf(path) === 'folder' ? driver.list(plainPath(path)) : []),
  makeDir: (path) => driver.makeDir(plainPath(path)),
  remove(path) {
    if (files.exists(path)) {
      driver.remove(plainPath(path));
    }
    if (files.exists(path)) {
      throw new Error('The file could not be deleted.');
    }
  },
  move: (from, to) => driver.move(existing(from), writable(to)),
  copy: async (from, to) => driver.copy(existing(from), writable(to)),
  readText: async (path) => driver.readText(existing(path)),
  readBytes: async (path) => driver.readBytes(existing(path)),
  writeText: async (path, text) => driver.write(writable(path), text),
  writeBytes: async (path, bytes) => driver.write(writable(path), bytes),
  appendText: async (path, text) => driver.appendText(writable(path), text),
  keepCopy,
  displayUri: (path) => (isPath(path) ? driver.displayUri(plainPath(path)) : path),
  deleteCacheFolder(name) {
    if (name !== safeName(name)) {
      throw new Error('Not the name of a cache folder.');
    }
    files.remove(`${files.cacheDir}/${name}`);
    return true;
  },
};

/** Awaited after `claimApp`, before the app starts. */
export function openFiles(): Promise<void> {
  return driver.open();
}

async function keepCopy(uri: string, name: string, folder: string, {moves} = {moves: false}): Promise<string> {
  // A folder for each copy: two files "report.pdf" must not become one, and the name is what the server sees.
  const copy = writable(`${folder}/${uuidV4()}/${safeName(name)}`);
  try {
    if (files.exists(uri)) {
      await (moves ? files.move(uri, copy) : files.copy(uri, copy));
    } else {
      await driver.copyFromAddress(uri, copy);
    }
    return copy;
  } catch (error) {
    files.remove(folderOf(copy));
    throw error;
  }
}

function kindOf(path: string): FileKind | undefined {
  return isPath(path) ? driver.kindOf(plainPath(path)) : undefined;
}

function existing(path: string): string {
  if (!files.exists(path)) {
    throw new Error('The file does not exist.');
  }
  return plainPath(path);
}

function writable(path: string): string {
  const plain = plainPath(path);
  files.makeDir(folderOf(plain));
  return plain;
}

function safeName(name: string): string {
  const last = nameOf(name.replaceAll('\\', '/'));
  return ['', '.', '..'].includes(last) ? 'file' : last;
}
