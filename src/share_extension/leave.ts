import {type CloseExtensionData, shareEntry} from '@/platform/share_entry';
import {delay} from '@/utils/promises';

const DOUBLE_PRESS_MS = 300;

/** Waits for the second half of a double press, which would else fall on the app beneath. Null posts nothing. */
export async function leaveShare(data: CloseExtensionData | null): Promise<void> {
  await delay(DOUBLE_PRESS_MS);
  if (shareEntry.isOpen()) {
    shareEntry.close(data);
  }
}
