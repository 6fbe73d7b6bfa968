import {driver} from './driver';

export interface ClipboardDriver {
  setClipboardText: (text: string) => Promise<void>;
  hasSelectedText?: () => boolean;
}

/** Rejects when the system refuses. */
export const setClipboardText = driver.setClipboardText;

/** Only in a browser can the text of a screen be selected. */
export const hasSelectedText = () => driver.hasSelectedText?.() ?? false;
