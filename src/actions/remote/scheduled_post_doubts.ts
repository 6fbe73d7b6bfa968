// The server sends scheduled posts by itself, so a lost answer must neither double a message nor lose its text. Before a
// draft is scheduled, it is noted on the device (`noteDoubt`). It is removed once an event or a synchronisation brings the
// post made of it (`settleDoubts`). Another attempt to schedule it only moves that post.

import type {ActionResult} from '@/actions/frame';
import type {DraftPlace} from '@/actions/local/draft_change';
import {getDraftText, takeOutOfDraft} from '@/actions/local/draft_text';
import {replaceInSystemList} from '@/actions/local/system';
import {QX_TABLES, SYSTEM_IDENTIFIERS} from '@/constants/database';
import {findOrNothing} from '@/database/queries/find';
import {queryScheduledPost} from '@/database/queries/scheduled_post';
import {getDraftsInDoubt} from '@/database/queries/system';
import type {DraftInDoubt} from '@/database/queries/system_value';
import {atLeast} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {RawScheduledPost} from '@/types/scheduled_post';
import {perServer} from '@/utils/per_server';
import {serverNow} from '@/utils/server_time';

import {deleteScheduledPost, wasSent} from './scheduled_post_removal';

const {DRAFT} = QX_TABLES.SERVER;

/**
 * Drafts whose scheduling is in doubt, by the content of their posts. A full device cannot store them, and has them
 * only here.
 */
const inDoubt = perServer(() => new Map<string, DraftInDoubt>());

/** Channels whose draft is being scheduled: no synchronisation takes an earlier state of the text out of that draft. */
export const scheduling = perServer(() => new Set<string>());

export async function getDoubts(serverUrl: string, database: Database) {
  const noted = (await getDraftsInDoubt(database)).map((doubt) => [doubt.id, doubt] as const);
  return new Map([...noted, ...inDoubt.get(serverUrl)]);
}

/** Notes that it is in doubt whether a draft was scheduled; without `doubt`, that this is settled. */
export function noteDoubt(serverUrl: string, id: string, doubt?: DraftInDoubt): Promise<ActionResult> {
  const doubts = inDoubt.get(serverUrl);
  doubts.delete(id);
  if (doubt) {
    doubts.set(id, doubt);
  }
  return replaceInSystemList(serverUrl, SYSTEM_IDENTIFIERS.DRAFTS_IN_DOUBT, [id], ...(doubt ? [doubt] : []));
}

/** Settles all doubts that can be settled by what an event or a synchronisation has just brought. */
export async function settleDoubts(serverUrl: string, database: Database) {
  for (const [id, doubt] of await getDoubts(serverUrl, database)) {
    const isScheduling = scheduling.get(serverUrl).has(doubt.post.channel_id ?? '');
    if (!isScheduling && (await settleDoubt(serverUrl, database, doubt))) {
      await noteDoubt(serverUrl, id);
    }
  }
}

/**
 * Removes the draft if the server has the post. If the user was told of a failure and has sent or deleted the text
 * since, the post is deleted. False when that must be tried again after the next synchronisation.
 */
async function settleDoubt(serverUrl: string, database: Database, doubt: DraftInDoubt) {
  const {post, draft, draftId, isTold} = doubt;
  const {channel_id: channelId = '', root_id: rootId = '', message = '', scheduled_at: scheduledAt = 0} = post;
  const made = await findMade(database, doubt);
  if (!made && !(await wasSent(serverUrl, database, {channelId, rootId, message, scheduledAt}))) {
    // Until the time for which the post was scheduled, the request may still arrive.
    return scheduledAt <= serverNow(serverUrl);
  }
  const place = await placeOfDraft(database, {serverUrl, channelId, rootId}, draftId);
  const isSameDraft = !draftId || (await findOrNothing(database, DRAFT, draftId));
  const isWaiting = isSameDraft && (await getDraftText(place)).text.startsWith(draft.message);
  if (made && isTold && !isWaiting) {
    return !('error' in (await deleteScheduledPost(serverUrl, made.id)));
  }
  // If the app ends after the draft has gone, the next start must not take it for deleted by the user.
  const noted = isTold ? await noteDoubt(serverUrl, doubt.id, {...doubt, isTold: false}) : {};
  return !('error' in noted) && !('error' in (await takeOutOfDraft(place, draft, draftId)));
}

/** Where the draft is by now: it moves when its composer begins a thread. */
export async function placeOfDraft(database: Database, place: DraftPlace, draftId = ''): Promise<DraftPlace> {
  const draft = await findOrNothing(database, DRAFT, draftId);
  return {...place, rootId: draft?.rootId ?? place.rootId};
}

/** The post that the server has made of the draft and has not sent yet. */
export async function findMade(database: Database, {id, post, askedAt}: DraftInDoubt) {
  const since = {errorCode: '', createAt: atLeast(askedAt)};
  const waiting = await queryScheduledPost(database, post.channel_id ?? '', post.root_id)
    .where(since)
    .fetch();
  return waiting.find(
    ({message, files}) => contentOf({...post, message, file_ids: files.flatMap((file) => file.id ?? [])}) === id,
  );
}

export function contentOf({channel_id, root_id = '', message, file_ids = []}: Partial<RawScheduledPost>): string {
  return JSON.stringify([channel_id, root_id, message, file_ids]);
}
