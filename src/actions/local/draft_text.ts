import {localAction} from '@/actions/frame';
import {Events} from '@/constants/events';
import type {DraftModel} from '@/database/models/draft';
import {getDraft} from '@/database/queries/draft';
import {events} from '@/platform/events';
import {joinMarkedTexts, markedTextOf, withMentionPicks} from '@/utils/marked_text';

import {changeDraft, type DraftPlace, inDraftOrder} from './draft_change';
import {type ImageMetadata, parseMarkdownImages, updateDraftMarkdownImageMetadata} from './draft_images';

export type UnsentMessage = Pick<DraftModel, 'files' | 'message' | 'metadata'>;

/** Waits for changes that are under way, such as the last save of a composer that has just closed. */
export function getDraftText({serverUrl, channelId, rootId}: DraftPlace) {
  return inDraftOrder(serverUrl, channelId, rootId, () =>
    localAction('getDraftText', serverUrl, async ({database}) =>
      markedTextOf(await getDraft(database, channelId, rootId)),
    ),
  );
}

/** Stores the sizes of linked pictures, which the list of drafts needs before they have loaded. */
export async function measureDraftImages(place: DraftPlace, message: string): Promise<void> {
  const imageMetadata: ImageMetadata = {};
  await parseMarkdownImages(place.serverUrl, message, imageMetadata);
  if (Object.keys(imageMetadata).length > 0) {
    await updateDraftMarkdownImageMetadata({...place, imageMetadata});
  }
}

/** Puts a message that could not be stored for sending back into its draft, before whatever has been written since. */
export function restoreDraft(place: DraftPlace, unsent: UnsentMessage) {
  // An open composer takes the text over. It would otherwise save its own over the draft.
  events.emit(Events.DRAFT_RETURNED, place, markedTextOf(unsent));
  return changeDraft('restoreDraft', place, (draft) => {
    const {text, picks} = joinMarkedTexts(markedTextOf(unsent), markedTextOf(draft));
    return {
      message: text,
      files: [...unsent.files, ...(draft?.files ?? [])],
      metadata: withMentionPicks({...draft?.metadata, ...unsent.metadata}, picks),
      updateAt: Date.now(),
    };
  });
}
