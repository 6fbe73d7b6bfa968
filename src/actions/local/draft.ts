import {localAction} from '@/actions/frame';
import {PostTypes} from '@/constants/post';
import type {DraftModel} from '@/database/models/draft';
import {getDraft} from '@/database/queries/draft';
import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';
import type {BurnOnReadConfig, MentionPick} from '@/types/draft';
import type {FileInfo} from '@/types/file';
import type {PostPriority} from '@/types/post';
import {type MarkedText, markedTextOf, retypeMarkedText, withMentionPicks} from '@/utils/marked_text';

import {changeDraft, type DraftPlace, inDraftOrder} from './draft_change';

/** `known` is the text that the caller has stored before. */
export function updateDraftMessage(
  serverUrl: string,
  channelId: string,
  rootId: string,
  message: string,
  picks: readonly MentionPick[] = [],
  known = message,
) {
  return changeDraft('updateDraftMessage', {serverUrl, channelId, rootId}, (draft) => {
    const stored = markedTextOf(draft);
    const next = withReturnedReplies(draft, known, {text: message, picks});
    if (next.text === stored.text && JSON.stringify(next.picks) === JSON.stringify(stored.picks)) {
      return 'keep';
    }
    return {message: next.text, metadata: withMentionPicks(draft?.metadata, next.picks), updateAt: Date.now()};
  });
}

/**
 * Puts the text of a closing composer into the draft, behind the unsent replies that a deleted thread has left there:
 * the composer does not know them.
 */
export function withReturnedReplies(draft: DraftModel | undefined, known: string, marked: MarkedText): MarkedText {
  return draft?.metadata?.isThreadDeleted
    ? retypeMarkedText(markedTextOf(draft), known, marked.text, marked.text.length)
    : marked;
}

export function addFilesToDraft(serverUrl: string, channelId: string, rootId: string, files: readonly FileInfo[]) {
  return changeDraft('addFilesToDraft', {serverUrl, channelId, rootId}, (draft) => ({
    files: [...(draft?.files ?? []), ...files],
    updateAt: Date.now(),
  }));
}

/** The file replaces the one with the same `clientId`. */
export function updateDraftFile(serverUrl: string, channelId: string, rootId: string, file: FileInfo) {
  return replaceFile('updateDraftFile', {serverUrl, channelId, rootId}, file.clientId, [file]);
}

export function removeDraftFile(serverUrl: string, channelId: string, rootId: string, clientId: string) {
  return replaceFile('removeDraftFile', {serverUrl, channelId, rootId}, clientId, []);
}

export function updateDraftPriority(serverUrl: string, channelId: string, rootId: string, priority: PostPriority) {
  return changeDraft('updateDraftPriority', {serverUrl, channelId, rootId}, (draft) => ({
    metadata: {...draft?.metadata, priority},
    updateAt: Date.now(),
  }));
}

export function updateDraftBoRConfig(
  serverUrl: string,
  channelId: string,
  rootId: string,
  borConfig: BurnOnReadConfig,
) {
  return changeDraft('updateDraftBoRConfig', {serverUrl, channelId, rootId}, (draft) => ({
    metadata: {...draft?.metadata, borConfig},
    type: borConfig.enabled ? PostTypes.BURN_ON_READ : '',
  }));
}

/** Moves the channel's draft into a thread, where the user goes on writing it. */
export function moveDraftToThread({serverUrl, channelId}: DraftPlace, rootId: string) {
  // Holds up both drafts, so that a save in the thread cannot come before the move.
  return inDraftOrder(serverUrl, channelId, rootId, () =>
    inDraftOrder(serverUrl, channelId, '', () =>
      localAction('moveDraftToThread', serverUrl, async ({database}) => {
        const draft = await getDraft(database, channelId);
        await draft?.update((row) => {
          row.rootId = rootId;
        });
        return {draft};
      }),
    ),
  );
}

/** Removes a draft within the batch that stores its message. A page that closes between two writes would keep both. */
export async function prepareSentDraft(
  database: Database,
  {channelId, rootId}: Omit<DraftPlace, 'serverUrl'>,
  sentFiles: readonly FileInfo[],
): Promise<Model[]> {
  const draft = await getDraft(database, channelId, rootId);
  const left = leftAfterSending(draft, sentFiles);
  const change =
    left === 'remove' ? draft?.prepareDestroyPermanently() : draft?.prepareUpdate((row) => Object.assign(row, left));
  return change ? [change] : [];
}

/** What is left of a draft whose message was sent: the files that were attached after that, or else nothing. */
export function leftAfterSending(draft: DraftModel | undefined, sentFiles: readonly FileInfo[]) {
  const files = draft ? withoutFiles(draft, sentFiles) : [];
  return files.length > 0 ? {files, message: '', metadata: null, type: '', updateAt: Date.now()} : 'remove';
}

export function withoutFiles({files}: Pick<DraftModel, 'files'>, sentFiles: readonly FileInfo[]): FileInfo[] {
  // The files of a scheduled post have only the server's id.
  const ids = sentFiles.map(({clientId, id}) => clientId ?? id);
  return files.filter(({clientId, id}) => !ids.includes(clientId ?? id));
}

function replaceFile(name: string, place: DraftPlace, clientId: string | undefined, replacement: FileInfo[]) {
  return changeDraft(name, place, (draft) => {
    if (!draft) {
      return {error: 'no draft'};
    }
    const old = draft.files.find((file) => file.clientId === clientId);
    if (!old) {
      return {error: 'file not found'};
    }
    return {files: draft.files.flatMap((file) => (file === old ? replacement : file)), updateAt: Date.now()};
  });
}
