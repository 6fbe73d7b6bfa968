import {driver} from './driver';

export interface ClipboardDriver {
  setClipboardText: (text: string | Promise<string>) => Promise<void>;
  hasSelectedText?: () => boolean;
}

/** Rejects when the system refuses. Safari allows it only right at a press, so promise it a text that comes later. */
export const setClipboardText = driver.setClipboardText;

/** Only in a browser can the text of a screen be selected. */
export const hasSelectedText = () => driver.hasSelectedText?.() ?? false;
