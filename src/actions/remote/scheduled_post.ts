// The server sends these posts by itself, so a lost answer must neither double a message nor lose its text:
// - Before a draft is scheduled, it is noted on the device (`noteDoubt`). It is removed once an event or a
//   synchronisation brings the post made of it (`settleDoubt`). Another attempt to schedule it only moves that post.
// - When a post is taken off the schedule to be sent now, its text stays noted on the device (`claimScheduledPost`). It
//   becomes a draft again if the post has gone and was not sent.

import {defineMessage} from 'react-intl';

import {type ActionResult, localAction, orThrow, remoteAction} from '@/actions/frame';
import type {DraftPlace} from '@/actions/local/draft_change';
import {getDraftText, restoreDraft, takeOutOfDraft, type UnsentMessage} from '@/actions/local/draft_text';
import {replaceInSystemList} from '@/actions/local/system';
import type {Client} from '@/client/rest';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {connectionIdOf} from '@/client/websocket/registry';
import {SCHEDULED_POSTS, type ScheduledPostsActionType} from '@/constants/action_type';
import {QX_TABLES, SYSTEM_IDENTIFIERS} from '@/constants/database';
import {SECOND} from '@/constants/durations';
import {ScheduledPostModel} from '@/database/models/scheduled_post';
import type {ServerDataOperator} from '@/database/operator/server';
import {queryChannelsById} from '@/database/queries/channel';
import {getDraft} from '@/database/queries/draft';
import {findOrNothing} from '@/database/queries/find';
import {
  getIsScheduledPostEnabled,
  queryScheduledPost,
  queryScheduledPostsForTeam,
} from '@/database/queries/scheduled_post';
import {
  getClaimedScheduledPosts,
  getCurrentTeamId,
  getCurrentUserId,
  getDraftsInDoubt,
} from '@/database/queries/system';
import type {ClaimedScheduledPost, DraftInDoubt} from '@/database/queries/system_value';
import {atLeast} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {synchroniseAgain} from '@/managers/websocket/resync';
import type {RawScheduledPost} from '@/types/scheduled_post';
import {isPassingFailure, unlessGone} from '@/utils/errors';
import {oneByOne} from '@/utils/in_order';
import {unique} from '@/utils/lists';
import {logError} from '@/utils/log';
import {perServer} from '@/utils/per_server';
import {settled, withMark} from '@/utils/promises';
import {serverNow} from '@/utils/server_time';

import {fetchPostsForChannel, fetchPostThread} from './post';

const {DRAFT, POST, SCHEDULED_POST} = QX_TABLES.SERVER;
const LOG_AS_ERROR = {log: logError};
const AS_CHANGE = {...LOG_AS_ERROR, hasNoEcho: true};

const ALREADY_SENT = defineMessage({
  id: 'mobile.scheduled_post.already_sent',
  defaultMessage: 'This message has already been sent.',
});

/**
 * Drafts whose scheduling is in doubt, by the content of their posts. A full device cannot store them, and has them
 * only here.
 */
const inDoubt = perServer(() => new Map<string, DraftInDoubt>());

/** Scheduled posts whose text is being sent, or is a draft again: no synchronisation makes a draft of it. */
const claiming = perServer(() => new Set<string>());

/** Channels whose draft is being scheduled: no synchronisation takes an earlier state of the text out of that draft. */
const scheduling = perServer(() => new Set<string>());

/** The lists of several teams can arrive at once, but no text may be taken out or returned twice. */
const inTurn = oneByOne();

export function createScheduledPost(serverUrl: string, post: Partial<RawScheduledPost>) {
  return remoteAction(
    'createScheduledPost',
    serverUrl,
    async ({client, operator}) => {
      const response = await client.createScheduledPost(post, connectionIdOf(serverUrl));
      // The server has the post, also when this device is full. The list then shows it after the next synchronisation.
      await storeAnswer(operator, SCHEDULED_POSTS.CREATE_OR_UPDATED_SCHEDULED_POST, response).catch(
        (error: unknown) => {
          logError('Storing a scheduled post failed', error);
          synchroniseAgain(serverUrl);
        },
      );
      return {};
    },
    AS_CHANGE,
  );
}

/** Moves the post to another time, at which one that had failed gets a new chance. */
export function updateScheduledPost(
  serverUrl: string,
  post: ScheduledPostModel | RawScheduledPost,
  scheduledAt: number,
) {
  return remoteAction(
    'updateScheduledPost',
    serverUrl,
    async ({client, database, operator}) => {
      const old = post instanceof ScheduledPostModel ? await fetchWhole(serverUrl, database, post) : post;
      const body = {file_ids: old.files?.flatMap((file) => file.id ?? []), ...old, scheduled_at: scheduledAt};
      const scheduledPost = await client.updateScheduledPost(body, connectionIdOf(serverUrl));
      await storeAnswer(operator, SCHEDULED_POSTS.CREATE_OR_UPDATED_SCHEDULED_POST, scheduledPost);
      // The server still had the post, so its text need not come back.
      await forgetClaim(serverUrl, old.id);
      if (old.error_code) {
        const mark = {scheduledPostId: old.id, errorCode: ''};
        await operator.handleUpdateScheduledPostErrorCode({...mark, prepareRecordsOnly: false});
      }
      return {scheduledPost};
    },
    AS_CHANGE,
  );
}

/** The server takes nothing less than the whole post, and another device may have changed its text. */
async function fetchWhole(serverUrl: string, database: Database, post: ScheduledPostModel) {
  orThrow(await fetchScheduledPosts(serverUrl, await getCurrentTeamId(database), {includeDirectChannelPosts: true}));
  return post.toApi(await getCurrentUserId(database));
}

/** Removes the draft once the server has the post. If no answer comes, only a synchronisation can tell that. */
export async function scheduleDraft(place: DraftPlace, post: Partial<RawScheduledPost>, draft: UnsentMessage) {
  const channelIds = scheduling.get(place.serverUrl);
  // Stores what has just been typed.
  await getDraftText(place);
  return withMark(
    () => channelIds.add(place.channelId),
    () => channelIds.delete(place.channelId),
    () => scheduleStoredDraft(place, post, draft),
  );
}

function scheduleStoredDraft(place: DraftPlace, post: Partial<RawScheduledPost>, draft: UnsentMessage) {
  const {serverUrl, channelId, rootId} = place;
  return localAction('scheduleDraft', serverUrl, async ({database}): Promise<ActionResult> => {
    const id = contentOf(post);
    const draftId = (await getDraft(database, channelId, rootId))?.id;
    const doubts = await getDoubts(serverUrl, database);
    // The draft may have been changed since. On a full device it has no id.
    const isEarlier = ({id: content, draftId: earlierId = draftId, post: {channel_id, root_id = ''}}: DraftInDoubt) =>
      content === id || (earlierId === draftId && channel_id === channelId && root_id === rootId);
    const earlier = await findEarlierAttempt(serverUrl, database, [...doubts.values()].filter(isEarlier));
    const moved = earlier && {...earlier.made.toApi(await getCurrentUserId(database)), ...post};
    // Our estimate of the server's time can be a second ahead.
    const askedAt = earlier?.doubt.askedAt ?? serverNow(serverUrl) - SECOND;
    const doubt = {...((moved && doubts.get(id)) ?? {id, post, draft, draftId, askedAt}), isTold: false};
    const noted = await noteDoubt(serverUrl, id, doubt);
    const send = () =>
      moved ? updateScheduledPost(serverUrl, moved, moved.scheduled_at) : createScheduledPost(serverUrl, post);
    const result = 'error' in noted && earlier?.doubt.isTold ? noted : await send();
    // An event may have brought the new post while its answer was lost.
    if ('error' in result && (moved || !(await findMade(database, doubt)))) {
      await noteDoubt(serverUrl, id, {...doubt, isTold: true});
      return result;
    }
    // On a full device, the draft is removed later.
    const takenOut = await takeOutOfDraft(await placeOfDraft(database, place, draftId), draft);
    if (!('error' in takenOut)) {
      await noteDoubt(serverUrl, id);
      await noteDoubt(serverUrl, earlier?.doubt.id ?? id);
    }
    return {};
  });
}

/** A draft moves when its composer begins a thread. */
async function placeOfDraft(database: Database, place: DraftPlace, draftId = ''): Promise<DraftPlace> {
  const draft = await findOrNothing(database, DRAFT, draftId);
  return {...place, rootId: draft?.rootId ?? place.rootId};
}

async function findEarlierAttempt(serverUrl: string, database: Database, doubts: readonly DraftInDoubt[]) {
  if (doubts.length > 0) {
    orThrow(await fetchScheduledPosts(serverUrl, await getCurrentTeamId(database), {includeDirectChannelPosts: true}));
  }
  for (const doubt of doubts) {
    const made = await findMade(database, doubt);
    if (made) {
      return {doubt, made};
    }
  }
  return undefined;
}

async function getDoubts(serverUrl: string, database: Database) {
  const noted = (await getDraftsInDoubt(database)).map((doubt) => [doubt.id, doubt] as const);
  return new Map([...noted, ...inDoubt.get(serverUrl)]);
}

/** Notes that it is in doubt whether a draft was scheduled; without `doubt`, that this is settled. */
function noteDoubt(serverUrl: string, id: string, doubt?: DraftInDoubt): Promise<ActionResult> {
  const doubts = inDoubt.get(serverUrl);
  doubts.delete(id);
  if (doubt) {
    doubts.set(id, doubt);
  }
  return replaceInSystemList(serverUrl, SYSTEM_IDENTIFIERS.DRAFTS_IN_DOUBT, [id], ...(doubt ? [doubt] : []));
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

/** The answer is the team's whole list: stored posts that it lacks are deleted. */
export function fetchScheduledPosts(
  serverUrl: string,
  teamId: string,
  {includeDirectChannelPosts, groupLabel}: {includeDirectChannelPosts?: boolean; groupLabel?: RequestGroupLabel} = {},
) {
  return remoteAction(
    'fetchScheduledPosts',
    serverUrl,
    async ({client, database, operator}): Promise<{scheduledPosts: RawScheduledPost[]}> => {
      if (!(await getIsScheduledPostEnabled(database))) {
        return {scheduledPosts: []};
      }
      const storedBefore = await queryScheduledPostsForTeam(database, teamId, {includeDirectChannelPosts}).fetchIds();
      const answer = await client.getScheduledPostsForTeam(teamId, includeDirectChannelPosts, groupLabel);
      const {directChannels, ...ofTeams} = answer;
      const scheduledPosts = [...Object.values(ofTeams), directChannels].flatMap((list) => list ?? []);
      await fetchUnstoredChannels(client, operator, scheduledPosts);
      await operator.handleScheduledPosts({
        actionType: SCHEDULED_POSTS.RECEIVED_ALL_SCHEDULED_POSTS,
        scheduledPosts,
        teamId,
        includeDirectChannelPosts,
        storedBefore,
        prepareRecordsOnly: false,
      });
      await inTurn(() => followUp(serverUrl, database));
      return {scheduledPosts};
    },
    LOG_AS_ERROR,
  );
}

/**
 * For an event: whoever sees a scheduled post in the list must not also find its draft, and delete it as a duplicate.
 */
export function followUpEvent(serverUrl: string, posts: readonly RawScheduledPost[]) {
  return remoteAction('followUpEvent', serverUrl, async ({client, database, operator}) => {
    await fetchUnstoredChannels(client, operator, posts);
    await inTurn(() => followUp(serverUrl, database));
    return {};
  });
}

async function followUp(serverUrl: string, database: Database) {
  for (const [id, doubt] of await getDoubts(serverUrl, database)) {
    const isScheduling = scheduling.get(serverUrl).has(doubt.post.channel_id ?? '');
    if (!isScheduling && (await settleDoubt(serverUrl, database, doubt))) {
      await noteDoubt(serverUrl, id);
    }
  }
  for (const post of await getClaimedScheduledPosts(database)) {
    const isGone = !(await findOrNothing(database, SCHEDULED_POST, post.id));
    if (isGone && !claiming.get(serverUrl).has(post.id)) {
      const place = {serverUrl, channelId: post.channelId, rootId: post.rootId};
      const isKept = (await wasSent(serverUrl, database, post)) || (await restoreDraft(place, post.draft));
      claiming.get(serverUrl).add(post.id);
      if (isKept) {
        await forgetClaim(serverUrl, post.id);
      }
    }
  }
}

/**
 * Channels that are archived or were left are not synchronised, but the list shows the posts that are scheduled for
 * them, with their names.
 */
async function fetchUnstoredChannels(client: Client, operator: ServerDataOperator, posts: readonly RawScheduledPost[]) {
  const ids = unique(posts.map((post) => post.channel_id));
  const stored = new Set(await queryChannelsById(operator.database, ids).fetchIds());
  const channels = await settled(ids.filter((id) => !stored.has(id)).map((id) => client.getChannel(id)));
  if (channels.length > 0) {
    await operator.handleChannel({channels, prepareRecordsOnly: false});
  }
}

/**
 * A caller who has asked the user first hands over the `post`, too: its row is gone if the server has sent it
 * meanwhile.
 */
export async function deleteScheduledPost(serverUrl: string, scheduledPostId: string, post?: ScheduledPostModel) {
  await forgetClaim(serverUrl, scheduledPostId);
  return unschedule(serverUrl, scheduledPostId, post);
}

/** Fails when the server has just sent the post itself: whoever sends it now would send it twice. */
function unschedule(serverUrl: string, scheduledPostId: string, known?: ScheduledPostModel) {
  return remoteAction(
    'deleteScheduledPost',
    serverUrl,
    async ({client, database, operator}) => {
      const post = known ?? (await database.table(SCHEDULED_POST).find(scheduledPostId));
      let isSent = false;
      await client.deleteScheduledPost(post.id, connectionIdOf(serverUrl)).catch(async (error: unknown) => {
        unlessGone(error);
        isSent = await wasSent(serverUrl, database, post);
      });
      const scheduledPost = post.toApi(await getCurrentUserId(database));
      await storeAnswer(operator, SCHEDULED_POSTS.DELETE_SCHEDULED_POST, scheduledPost);
      if (isSent) {
        throw Object.assign(new Error(ALREADY_SENT.defaultMessage), {intl: ALREADY_SENT});
      }
      return {scheduledPost};
    },
    AS_CHANGE,
  );
}

/**
 * Takes a post off the schedule so that it can be sent now. Its text is noted first, and until `forgetClaim` is told
 * that the message is stored. If no answer comes, or the app ends before, a later synchronisation makes it a draft.
 */
export async function claimScheduledPost(serverUrl: string, post: ScheduledPostModel, draft: UnsentMessage) {
  const {id, channelId, rootId, message} = post;
  // From now on another device can send the text, too. Our estimate of the server's time can be a second ahead.
  const scheduledAt = Math.min(post.scheduledAt, serverNow(serverUrl) - SECOND);
  const claim = {id, channelId, rootId, message, scheduledAt, draft};
  claiming.get(serverUrl).add(id);
  const noted = await replaceInSystemList(serverUrl, SYSTEM_IDENTIFIERS.CLAIMED_SCHEDULED_POSTS, [id], claim);
  const result = 'error' in noted ? noted : await unschedule(serverUrl, id, post);
  if ('error' in result) {
    claiming.get(serverUrl).delete(id);
  }
  return result;
}

export function forgetClaim(serverUrl: string, id: string) {
  return replaceInSystemList(serverUrl, SYSTEM_IDENTIFIERS.CLAIMED_SCHEDULED_POSTS, [id]);
}

/** Whether the post has been sent: by the server when its time came, or by the user since it was claimed. */
async function wasSent(
  serverUrl: string,
  database: Database,
  {channelId, rootId, message, scheduledAt}: Omit<ClaimedScheduledPost, 'id' | 'draft'>,
): Promise<boolean> {
  if (scheduledAt > serverNow(serverUrl)) {
    return false;
  }
  const fetched = await (rootId ? fetchPostThread(serverUrl, rootId) : fetchPostsForChannel(serverUrl, channelId));
  // A refusal would come again with each synchronisation, so it ends the matter.
  if ('error' in fetched && isPassingFailure(fetched.error)) {
    throw fetched.error;
  }
  const userId = await getCurrentUserId(database);
  const sent = database.table(POST).where({channelId, rootId, userId, message, createAt: atLeast(scheduledAt)});
  return (await sent.fetchCount()) > 0;
}

/** The post that the server has made of the draft and has not sent yet. */
async function findMade(database: Database, {id, post, askedAt}: DraftInDoubt) {
  const since = {errorCode: '', createAt: atLeast(askedAt)};
  const waiting = await queryScheduledPost(database, post.channel_id ?? '', post.root_id)
    .where(since)
    .fetch();
  return waiting.find(
    ({message, files}) => contentOf({...post, message, file_ids: files.flatMap((file) => file.id ?? [])}) === id,
  );
}

function contentOf({channel_id, root_id = '', message, file_ids = []}: Partial<RawScheduledPost>): string {
  return JSON.stringify([channel_id, root_id, message, file_ids]);
}

function storeAnswer(operator: ServerDataOperator, actionType: ScheduledPostsActionType, answer: RawScheduledPost) {
  return operator.handleScheduledPosts({actionType, scheduledPosts: [answer], prepareRecordsOnly: false});
}
