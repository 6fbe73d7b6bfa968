// Each place where somebody writes has one text. It is held in memory from the opening of a composer until nobody uses
// it and its last change is stored. Whoever else reads or changes the text of a draft does it here, too.

import {first, firstValueFrom} from 'rxjs';

import {localAction} from '@/actions/frame';
import {PostTypes} from '@/constants/post';
import type {DraftModel} from '@/database/models/draft';
import {getMyChannel} from '@/database/queries/channel';
import {getDraft} from '@/database/queries/draft';
import {getPostById} from '@/database/queries/post';
import {startDetached} from '@/utils/detached';
import {handsRest$} from '@/utils/hands';
import {joinMarkedTexts, type MarkedText, markedTextOf, withMentionPicks, withoutBeginning} from '@/utils/marked_text';
import {perServer} from '@/utils/per_server';
import {createStore, type Store} from '@/utils/store';

import {leftAfterSending, moveDraftToThread, updateDraftMessage, withoutFiles, withReturnedReplies} from './draft';
import {changeDraft, type DraftPlace, inDraftOrder} from './draft_change';

export type UnsentMessage = Pick<DraftModel, 'files' | 'message' | 'metadata'>;

/** The one text of a place where somebody writes. */
export type HeldText = {
  place: DraftPlace;
  marked: Store<MarkedText>;
  /** The text that is stored in the draft. */
  stored: MarkedText;
  /** Resolves when the draft has been read. The text may not change before. */
  loading: Promise<void>;
  /** Counts the composers that show the text, and the changes that are under way. */
  users: number;
  saving: Promise<void>;
  saveTimer?: ReturnType<typeof setTimeout>;
};

/** A page that closes and an app that is killed wait for no write, so the text is saved while it is typed. */
const SAVE_WITHIN_MS = 300;

const NO_TEXT: MarkedText = {text: '', picks: []};

const heldTexts = perServer(() => new Set<HeldText>());

/** For a composer, which calls `releaseText` when it closes. */
export function holdText(place: DraftPlace): HeldText {
  const {serverUrl, channelId, rootId} = place;
  const texts = heldTexts.get(serverUrl);
  const isHere = (held: HeldText) => held.place.channelId === channelId && held.place.rootId === rootId;
  const held = [...texts].find(isHere) ?? readText(place);
  texts.add(held);
  held.users++;
  return held;
}

export function releaseText(held: HeldText): Promise<void> {
  held.users--;
  return saveText(held);
}

/** Changes the text in all composers of the place. It is stored soon after, without a further call. */
export function changeText(held: HeldText, next: (current: MarkedText) => MarkedText): void {
  // Always a new object, by which `saveText` sees that something has changed.
  held.marked.set({...next(held.marked.get())});
  held.saveTimer ??= setTimeout(() => {
    held.saveTimer = undefined;
    startDetached(saveText(held), 'Saving a draft');
  }, SAVE_WITHIN_MS);
}

/** On a full device nothing is stored, and the text stays in memory. */
export function saveText(held: HeldText): Promise<void> {
  // One save after the other: each has to know what the last one has stored.
  held.saving = held.saving.then(() => storeText(held));
  return held.saving;
}

/** Stores all that was typed. Call this before the drafts are read from the database. */
export async function saveTexts(serverUrl: string): Promise<void> {
  await Promise.all([...heldTexts.get(serverUrl)].map(saveText));
}

/** Stores all texts once more, in a new database: it lacks what was typed while it replaced the last one. */
export function saveTextsAnew(serverUrl: string): Promise<void> {
  heldTexts.get(serverUrl).forEach((held) => changeText(held, (current) => current));
  return saveTexts(serverUrl);
}

async function storeText(held: HeldText): Promise<void> {
  const {serverUrl, channelId, rootId} = held.place;
  const texts = heldTexts.get(serverUrl);
  const marked = held.marked.get();
  if (marked !== held.stored) {
    const {text, picks} = marked;
    const result = await updateDraftMessage(serverUrl, channelId, rootId, text, picks, held.stored.text);
    if ('error' in result) {
      return;
    }
    held.stored = marked;
    // The device has room again, so the texts that it could not store before are tried once more.
    texts.forEach((other) => startDetached(saveText(other), 'Saving an earlier draft'));
  }
  if (held.users === 0 && held.marked.get() === held.stored) {
    texts.delete(held);
  }
}

/** For whoever has no composer. Resolves once the text is stored, if there is room for it. */
export async function withText<T>(place: DraftPlace, work: (held: HeldText) => T | Promise<T>): Promise<T> {
  const held = holdText(place);
  try {
    await held.loading;
    return await work(held);
  } finally {
    await releaseText(held);
  }
}

export function getDraftText(place: DraftPlace): Promise<MarkedText> {
  return withText(place, ({marked}) => marked.get());
}

/**
 * Takes a text out of its draft and hands it on in the same step. What has been written after it stays. Does nothing
 * when the draft does not begin with it any more, as after a second press.
 */
export function handOnText<T>(place: DraftPlace, text: string, handOn: () => T | Promise<T>): Promise<T | undefined> {
  return withText(place, (held) => {
    const left = withoutBeginning(held.marked.get(), text);
    if (!left) {
      return undefined;
    }
    changeText(held, () => left);
    return handOn();
  });
}

/**
 * Takes a message that the server has by now out of its draft. What has been written or attached since stays. With the
 * `draftId` of that draft, a newer one in its place stays, too.
 */
export function takeOutOfDraft(place: DraftPlace, {message, files}: UnsentMessage, draftId?: string) {
  return withText(place, (held) =>
    changeDraft('takeOutOfDraft', place, (draft) => {
      if (draftId && draft?.id !== draftId) {
        return 'keep';
      }
      changeText(held, (current) => withoutBeginning(current, message) ?? current);
      return leftAfterSending(draft, files);
    }),
  );
}

/**
 * Puts a message that could not go out back into its draft, before whatever has been written since. With `alone`, waits
 * until nothing else stands there. False when it could not be stored there either, so that only this run of the app has
 * it.
 */
export function restoreDraft(place: DraftPlace, unsent: UnsentMessage, {alone = false} = {}): Promise<boolean> {
  return withText(place, async (held) => {
    while (alone && held.marked.get().text) {
      await firstValueFrom(held.marked.observe().pipe(first(({text}) => !text)));
      // Waits for a pause, too: the user may have begun the next sentence.
      await firstValueFrom(handsRest$);
    }
    changeText(held, (later) => joinMarkedTexts(markedTextOf(unsent), later));
    const marked = held.marked.get();
    const result = await changeDraft('restoreDraft', place, (draft) => {
      const {text, picks} = withReturnedReplies(draft, held.stored.text, marked);
      const burning = [draft, unsent].map((part) => part?.metadata?.borConfig).find((config) => config?.enabled);
      const metadata = {...draft?.metadata, ...unsent.metadata, ...(burning && {borConfig: burning})};
      return {
        message: text,
        // A file is removed by its `clientId`, which the files of a scheduled post lack.
        files: [
          ...unsent.files.map((file) => ({...file, clientId: file.clientId ?? file.id})),
          ...(draft ? withoutFiles(draft, unsent.files) : []),
        ],
        metadata: withMentionPicks(metadata, picks),
        // The list of drafts recognises a message that burns on read by this type.
        ...(burning && {type: PostTypes.BURN_ON_READ}),
        updateAt: Date.now(),
      };
    });
    if ('error' in result) {
      return false;
    }
    held.stored = marked;
    return true;
  });
}

/** Adds what was typed for a channel or thread that the user left before its composer was drawn. */
export function addToDraft(serverUrl: string, placeId: string, text: string) {
  return localAction('addToDraft', serverUrl, async ({database}) => {
    const root = await getPostById(database, placeId);
    const place = {serverUrl, channelId: root?.channelId ?? placeId, rootId: root?.id ?? ''};
    if (await getMyChannel(database, place.channelId)) {
      await withText(place, (held) => changeText(held, (own) => joinMarkedTexts(own, {text, picks: []})));
    }
    return {};
  });
}

export function removeDraft(serverUrl: string, channelId: string, rootId = '') {
  const place = {serverUrl, channelId, rootId};
  return withText(place, (held) => {
    changeText(held, () => NO_TEXT);
    return changeDraft('removeDraft', place, () => 'remove');
  });
}

/** The thread that a composer's first message has begun gets what has been written in that composer since. */
export function moveTextToThread(channel: HeldText, thread: HeldText): void {
  const moved = channel.marked.get();
  changeText(channel, () => NO_TEXT);
  changeText(thread, (own) => joinMarkedTexts(moved, own));
  startDetached(moveDraftToThread(channel.place, thread.place.rootId), 'Moving a draft into its thread');
}

/**
 * Keeps the draft of a deleted thread for the user. The result tells whether there is one. A thread that has gone
 * together with its channel was not deleted, and may come back.
 */
export async function markReplyOfDeletedThread(place: DraftPlace): Promise<boolean> {
  // What has just been typed may not be stored yet.
  await getDraftText(place);
  const result = await localAction('markReplyOfDeletedThread', place.serverUrl, async ({database}) => {
    const isDeleted = Boolean(await getMyChannel(database, place.channelId));
    return changeDraft('markReplyOfDeletedThread', place, (draft) =>
      draft && isDeleted ? {metadata: {...draft.metadata, isThreadDeleted: true}} : 'keep',
    );
  });
  return !('error' in result) && Boolean(result.draft);
}

function readText(place: DraftPlace): HeldText {
  const {serverUrl, channelId, rootId} = place;
  // Waits for changes that are under way, such as the removal of a draft that was sent.
  const reading = inDraftOrder(serverUrl, channelId, rootId, () =>
    localAction('readText', serverUrl, async ({database}) => markedTextOf(await getDraft(database, channelId, rootId))),
  );
  const loading = reading.then((read) => {
    if (!('error' in read)) {
      held.stored = read;
      held.marked.set(read);
    }
  });
  const held: HeldText = {place, marked: createStore(NO_TEXT), stored: NO_TEXT, loading, users: 0, saving: loading};
  return held;
}
