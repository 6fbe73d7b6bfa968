import {addFilesToDraft} from '@/actions/local/draft';
import type {DraftPlace} from '@/actions/local/draft_change';
import {storeGlobal} from '@/actions/local/global';
import {GLOBAL_IDENTIFIERS} from '@/constants/database';
import {getPickPlace} from '@/database/queries/global';
import {pickers} from '@/platform/pickers';
import {startDetached} from '@/utils/detached';
import {extractFileInfo} from '@/utils/file/upload';

import {DraftEditPostUploadManager} from './draft_uploads';

// Android may end the app while its camera is open. The next run still gets the photo, but not what it was taken for.
// So the draft is stored here meanwhile.

/** Runs a picker, and stores for that time which draft its files are for. */
export async function pickFor(place: DraftPlace, pick: () => Promise<void>): Promise<void> {
  // Not awaited: a browser opens its file dialog only right after the press.
  startDetached(storeGlobal(GLOBAL_IDENTIFIERS.PICK_PLACE, place), 'Remembering the draft');
  await pick();
  await storeGlobal(GLOBAL_IDENTIFIERS.PICK_PLACE, null);
}

/** Attaches the files of a picker that was open when the last run ended. */
export async function attachInterruptedPick(): Promise<void> {
  const place = await getPickPlace();
  if (!place) {
    return;
  }
  const {serverUrl, channelId, rootId} = place;
  const files = extractFileInfo(await pickers.takeInterrupted());
  if (files.length > 0) {
    startDetached(addFilesToDraft(serverUrl, channelId, rootId, files), 'Attaching files');
    files.forEach((file) => DraftEditPostUploadManager.prepareUpload(serverUrl, file, channelId, rootId));
  }
  await storeGlobal(GLOBAL_IDENTIFIERS.PICK_PLACE, null);
}
