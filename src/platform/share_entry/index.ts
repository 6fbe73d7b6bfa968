import {uuidV4} from '@/platform/crypto';
import {files, nameOf} from '@/platform/files';
import {createSignal, type Listen} from '@/platform/signal';
import {startDetached} from '@/utils/detached';
import {declareSlot} from '@/utils/slot';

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

export type CloseExtensionData = {
  serverUrl: string;
  token: string;
  channelId: string;
  files: SharedItem[];
  message: string;
  userId: string;
  preauthSecret?: string;
};

export type ShareEntryDriver = {
  isOpen: () => boolean;
  onOpen: Listen<[]>;

  /** Rejects what cannot be read, and what could be a file of the app's own. */
  getSharedData: () => Promise<SharedItem[]>;

  /** Puts a text in the place of the shared one, so that a reload of the page keeps what was typed. */
  keepText(text: string): void;

  /** Forgets the share. On a phone its files go too, unless they were moved. */
  clear(): void;

  /** Back to the app that shared, if its share has launched ours. */
  stepBack(): void;
};

/** Uploads and posts, and tells the user of a failure. */
export const postShare = declareSlot<[CloseExtensionData], Promise<object>>('postShare', async () => ({
  error: 'Sharing is not ready.',
}));

const closed = createSignal('share closed');

/** Holds the files of the open share until it is posted or given up. */
let folder = '';

/** What other apps share with us. */
export const shareEntry = {
  isOpen: driver.isOpen,
  onOpen: driver.onOpen,
  onClose: closed.on,

  async getSharedData(): Promise<SharedItem[]> {
    files.remove(folder);
    const ownFolder = `${files.cacheDir}/shared/${uuidV4()}`;
    folder = ownFolder;
    const items = await driver.getSharedData();
    return Promise.all(items.map((item) => keepItem(item, ownFolder)));
  },

  keepText: (text: string) => driver.keepText(text),

  /** Null posts nothing. */
  close(data: CloseExtensionData | null): void {
    driver.clear();
    closed.emit();
    startDetached(finish(data, folder), 'Posting the share');
    folder = '';
  },
};

/** A phone has copied a file for us, into a folder that `clear` empties. */
async function keepItem(item: SharedItem, ownFolder: string): Promise<SharedItem> {
  if (item.isString) {
    return item;
  }
  let value = `${ownFolder}/${uuidV4()}/${nameOf(item.value)}`;
  if (files.exists(item.value)) {
    files.move(item.value, value);
  } else {
    value = await files.keepCopy(item.value, item.filename ?? '', ownFolder);
  }
  return {...item, value, size: item.size || files.info(value).size};
}

async function finish(data: CloseExtensionData | null, ownFolder: string) {
  // After a failure the app stays, or nobody would see its alert.
  if (!data || !('error' in (await postShare(data)))) {
    driver.stepBack();
  }
  files.remove(ownFolder);
}
