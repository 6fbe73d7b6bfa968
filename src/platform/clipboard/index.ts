import {driver} from './driver';

export interface ClipboardDriver {
  setClipboardText: (text: string) => Promise<void>;
}

/** Rejects when the system refuses. */
export const setClipboardText = driver.setClipboardText;
