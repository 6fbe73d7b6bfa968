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
  getSharedData: () => Promise<SharedItem[]>;
  clear(): void;

  /** Back to the app that shared, if its share has launched ours. */
  stepBack(): void;
};

/** Uploads and posts, and tells the user of a failure. */
export const postShare = declareSlot<[CloseExtensionData], Promise<object>>('postShare', async () => ({
  error: 'Sharing is not ready.',
}));

const closed = createSignal('share closed');

/** What other apps share with us. */
export const shareEntry = {
  isOpen: driver.isOpen,
  onOpen: driver.onOpen,
  onClose: closed.on,
  getSharedData: driver.getSharedData,

  /** Null posts nothing. */
  close(data: CloseExtensionData | null): void {
    driver.clear();
    closed.emit();
    startDetached(finish(data), 'Posting the share');
  },
};

async function finish(data: CloseExtensionData | null) {
  // After a failure the app stays, or nobody would see its alert.
  if (!data || !('error' in (await postShare(data)))) {
    driver.stepBack();
  }
}
