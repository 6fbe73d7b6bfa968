import {uuidV4} from '@/platform/crypto';
import {files, nameOf} from '@/platform/files';
import {createSignal, type Listen} from '@/platform/signal';
import {deleteFile} from '@/utils/file/cache';

import {driver} from './driver';

/** A text, or a file whose `value` is its path. */
export type SharedItem = {
  isString?: boolean;
  value: string;
  filename?: string;
  extension?: string;
  type?: string;
  size?: number;
  width?: number;
  height?: number;
};

export type ShareEntryDriver = {
  isOpen: () => boolean;
  onOpen: Listen<[]>;

  /** Rejects what cannot be read, and what could be a file of the app's own. */
  getSharedData: () => Promise<SharedItem[]>;

  /** Forgets the share. */
  clear: () => void;

  /** Back to the app that shared, if its share has launched ours. */
  stepBack: () => void;
};

const closed = createSignal('share closed');

/** Holds one folder for each share. Android may have ended the app before an earlier one was deleted. */
const FOLDERS = `${files.cacheDir}/shared`;

/** Holds the files of the open share until it is sent or given up. */
let folder = '';

export const shareEntry = {
  isOpen: driver.isOpen,
  onOpen: driver.onOpen,
  onClose: closed.on,

  async getSharedData(): Promise<SharedItem[]> {
    const ownFolder = `${FOLDERS}/${uuidV4()}`;
    folder = ownFolder;
    shareEntry.deleteEarlierFiles();
    const items = await driver.getSharedData();
    return Promise.all(items.map((item) => keepItem(item, ownFolder)));
  },

  /** From now on, nothing brings the share back. Its page stays until `close`. */
  forget: driver.clear,
  stepBack: driver.stepBack,

  deleteEarlierFiles(): void {
    const all = files.list(FOLDERS).map((name) => `${FOLDERS}/${name}`);
    all.filter((each) => each !== folder).forEach(deleteFile);
  },

  close(): void {
    closed.emit();
    deleteFile(folder);
    folder = '';
  },
};

async function keepItem(item: SharedItem, ownFolder: string): Promise<SharedItem> {
  if (item.isString) {
    return item;
  }
  const value = await files.keepCopy(item.value, item.filename ?? nameOf(item.value), ownFolder);
  return {...item, value, size: files.info(value).size};
}
