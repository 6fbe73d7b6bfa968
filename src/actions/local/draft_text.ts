import {type ActionResult, localAction} from '@/actions/frame';
import {Events} from '@/constants/events';
import type {DraftModel} from '@/database/models/draft';
import {getDraft} from '@/database/queries/draft';
import {events} from '@/platform/events';
import {startDetached} from '@/utils/detached';
import {
  continueMarkedText,
  type MarkedText,
  markedTextOf,
  withMentionPicks,
  withoutBeginning,
} from '@/utils/marked_text';
import {perServer} from '@/utils/per_server';

import {updateDraftMessage, withoutFiles} from './draft';
import {changeDraft, type DraftPlace, inDraftOrder} from './draft_change';
import {type ImageMetadata, parseMarkdownImages, updateDraftMarkdownImageMetadata} from './draft_images';

export type UnsentMessage = Pick<DraftModel, 'files' | 'message' | 'metadata'>;

/** By channel and thread the texts that could not be saved, as on a full device. The next composer there takes them. */
const unsavedTexts = perServer(() => new Map<string, {place: DraftPlace; marked: MarkedText}>());

/** Waits for changes that are under way, such as the last save of a composer that has just closed. */
export async function getDraftText(place: DraftPlace): Promise<MarkedText> {
  const {serverUrl, channelId, rootId} = place;
  const stored = await inDraftOrder(serverUrl, channelId, rootId, () =>
    localAction('getDraftText', serverUrl, async ({database}) =>
      markedTextOf(await getDraft(database, channelId, rootId)),
    ),
  );
  return getUnsavedText(place) ?? ('error' in stored ? markedTextOf(undefined) : stored);
}

export async function saveDraftText(place: DraftPlace, marked: MarkedText): Promise<void> {
  const {serverUrl, channelId, rootId} = place;
  // An older text of this place must not be saved after this one.
  unsavedTexts.get(serverUrl).delete(keyOf(place));
  noteSaved(place, marked, await updateDraftMessage(serverUrl, channelId, rootId, marked.text, marked.picks));
}

function getUnsavedText(place: DraftPlace) {
  return unsavedTexts.get(place.serverUrl).get(keyOf(place))?.marked;
}

function noteSaved(place: DraftPlace, marked: MarkedText, result: ActionResult) {
  const unsaved = unsavedTexts.get(place.serverUrl);
  if ('error' in result) {
    unsaved.set(keyOf(place), {place, marked});
    return;
  }
  unsaved.delete(keyOf(place));
  // There may be room again for the others, too. Each that is saved leads to the next.
  const [next] = unsaved.values();
  if (next) {
    startDetached(saveDraftText(next.place, next.marked), 'Saving an earlier draft');
  }
}

function keyOf({channelId, rootId}: DraftPlace) {
  return `${channelId} ${rootId}`;
}

/** Stores the sizes of linked pictures, which the list of drafts needs before they have loaded. */
export async function measureDraftImages(place: DraftPlace, message: string): Promise<void> {
  const imageMetadata: ImageMetadata = {};
  await parseMarkdownImages(place.serverUrl, message, imageMetadata);
  if (Object.keys(imageMetadata).length > 0) {
    await updateDraftMarkdownImageMetadata({...place, imageMetadata});
  }
}

/**
 * For a message that turns out to have reached the server. What has been written or attached since stays, and so does
 * another draft that was begun there.
 */
export function takeOutOfDraft(place: DraftPlace, draftId: string | undefined, {message, files}: UnsentMessage) {
  return changeDraft('takeOutOfDraft', place, (draft) => {
    if (!draft || draft.id !== draftId || !draft.message.startsWith(message)) {
      return 'keep';
    }
    events.emit(Events.DRAFT_SENT, place, message);
    const left = withoutFiles(draft, files);
    const {text, picks} = withoutBeginning(markedTextOf(draft), message);
    return text || left.length > 0
      ? {message: text, files: left, metadata: withMentionPicks(null, picks), type: '', updateAt: Date.now()}
      : 'remove';
  });
}

/**
 * Puts a message that could not be stored for sending back into its draft, before whatever has been written since. False
 * when it could not be stored there either, so that only this run of the app has it.
 */
export async function restoreDraft(place: DraftPlace, unsent: UnsentMessage): Promise<boolean> {
  // An open composer takes the text over. It would otherwise save its own over the draft.
  events.emit(Events.DRAFT_RETURNED, place, markedTextOf(unsent));
  let restored = markedTextOf(unsent);
  const result = await changeDraft('restoreDraft', place, (draft) => {
    // The draft may still hold the message, as it only goes once that is stored.
    restored = continueMarkedText(restored, getUnsavedText(place) ?? markedTextOf(draft));
    const {text, picks} = restored;
    return {
      message: text,
      files: [...unsent.files, ...(draft ? withoutFiles(draft, unsent.files) : [])],
      metadata: withMentionPicks({...draft?.metadata, ...unsent.metadata}, picks),
      updateAt: Date.now(),
    };
  });
  noteSaved(place, restored, result);
  return !('error' in result);
}
