// A message is stored before it is sent. Its copy stands under a pending id until the server's post replaces it.

import {firstValueFrom} from 'rxjs';

import {type ActionResult, localAction, modelsOf, orThrow, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {updateLastPostAt} from '@/actions/local/channel';
import {prepareNewPosts} from '@/actions/local/channel_posts';
import {prepareSentDraft} from '@/actions/local/draft';
import {type DraftPlace, inDraftOrder} from '@/actions/local/draft_change';
import {changeText, withText} from '@/actions/local/draft_text';
import {moveSentFilesToCache} from '@/actions/local/picked_files';
import {markPostAsDeleted, removePost} from '@/actions/local/post';
import {addRecentReaction} from '@/actions/local/reaction';
import {createThreadFromNewPost} from '@/actions/local/thread';
import {untilCopied} from '@/actions/until_copied';
import {SECOND} from '@/constants/durations';
import {POST_TIME_TO_FAIL} from '@/constants/post';
import {ServerErrors} from '@/constants/server_errors';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';
import type {ServerDatabase} from '@/database/manager/open_databases';
import type {PostModel} from '@/database/models/post';
import {prepareReturnedDraft} from '@/database/models/returned_drafts';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {queryCustomEmojisByName} from '@/database/queries/custom_emoji';
import {getDraft} from '@/database/queries/draft';
import {getPostById, queryNewestPost, queryPostsById} from '@/database/queries/post';
import {observeBoRConfig} from '@/database/queries/post_settings';
import {getCurrentUserId} from '@/database/queries/system';
import {getCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {getCurrentThreadId, isReadingChannel} from '@/managers/reading';
import {showSnackBar} from '@/managers/snack_bar';
import {announce} from '@/platform/announcer';
import {preciseNow} from '@/platform/time';
import type {FileInfo} from '@/types/file';
import type {RawPost} from '@/types/post';
import {isBoRPost} from '@/utils/burn_on_read';
import {startDetached} from '@/utils/detached';
import {getValidEmojis} from '@/utils/emoji/names';
import {matchEmoticons} from '@/utils/emoji/text';
import {
  getErrorMessage,
  getServerError,
  hasWordsForUser,
  isNotFound,
  isPassingFailure,
  isRefusal,
  isUnauthorized,
} from '@/utils/errors';
import {fewInTurn, inOrder} from '@/utils/in_order';
import {getIntlShape} from '@/utils/intl';
import {joinMarkedTexts} from '@/utils/marked_text';
import {EMPTY_MENTION_NAME_INDEX, toDisplayMentions} from '@/utils/mention_names';
import {propsOf} from '@/utils/post';
import {delay} from '@/utils/promises';
import {serverNow} from '@/utils/server_time';
import {shortenText} from '@/utils/text';

import {deleteArrived, forgetGivenUp} from './given_up_posts';
import {fetchPostsForChannel, fetchPostThread} from './post';
import {uploadWaitingFiles, withFileId} from './waiting_files';

export type NewPost = Pick<RawPost, 'channel_id' | 'root_id' | 'message'> &
  Partial<Pick<RawPost, 'metadata' | 'pending_post_id' | 'props' | 'type' | 'user_id'>>;

/** The draft of a message, with the files that it held. The batch that stores the message removes the draft. */
type SentDraft = {place: DraftPlace; files: readonly FileInfo[]};

/** `data` is false if the same message is already being sent. Without `post`, sending has failed: the list shows it. */
type CreatePostResult = ActionResult<{data: boolean; post?: RawPost}>;

/** A slow message is marked as failed after some seconds, but may still arrive. A retry waits until that is known. */
const inSendingOrder = inOrder();

/** Messages to one place arrive in the order in which they were written, unless one of them is held up for long. */
const oneInTurn = fewInTurn(1, 5 * SECOND);

/** So many characters are enough to recognise a message. */
const SPOKEN_LENGTH = 100;
const TIME_TO_NOTICE = SECOND;

let lastIdTime = 0;

/** `{error}` means that nothing was stored or sent: the text is only where it was before. */
export async function createPost(
  serverUrl: string,
  post: NewPost,
  files: readonly FileInfo[] = [],
  draft?: SentDraft,
): Promise<CreatePostResult> {
  const stored = await storeUnsentPost(serverUrl, post, files, draft);
  if ('error' in stored) {
    return stored;
  }
  if (!stored.copy) {
    return {data: false};
  }
  const sent = await sendUnsentPost(serverUrl, stored.copy);
  return 'error' in sent ? {data: true} : {data: true, post: sent.post};
}

/**
 * The first half of `createPost`, for a caller that may only go on once the message is stored. Files that the server
 * does not have yet are uploaded on sending. There is no `copy` when the same message is already being sent.
 */
export function storeUnsentPost(
  serverUrl: string,
  post: NewPost,
  files: readonly FileInfo[],
  draft?: SentDraft,
): Promise<ActionResult<{copy?: RawPost}>> {
  return inDraftOrder(serverUrl, post.channel_id, draft?.place.rootId ?? post.root_id, () =>
    remoteAction('createPost', serverUrl, (server) => storePendingCopy(serverUrl, server, post, files, draft)),
  );
}

/** The second half of `createPost`. After a failure the list shows the message as unsent. */
export function sendUnsentPost(serverUrl: string, copy: RawPost): Promise<ActionResult<{post: RawPost}>> {
  return inSendingOrder([serverUrl, copy.id], () => send(serverUrl, copy, 'Error sending a post'));
}

/**
 * The message may have arrived, and only the answer was lost. So the newest posts are fetched first: if the message is
 * among them, it replaces the copy.
 */
export function retryFailedPost(serverUrl: string, post: PostModel): Promise<ActionResult> {
  const retry = async ({database}: ServerDatabase): Promise<ActionResult> => {
    orThrow(await forgetGivenUp(serverUrl, post.id));
    await markCopy(database, post.id, {failed: false});
    return inSendingOrder([serverUrl, post.id], async () => {
      if (!(await markCopy(database, post.id, {failed: false}))) {
        return {};
      }
      const fetched = await (post.rootId
        ? fetchPostThread(serverUrl, post.rootId)
        : fetchPostsForChannel(serverUrl, post.channelId));
      // After a refusal, for example because the thread was deleted, `send` is refused as well and deals with the copy.
      if ('error' in fetched && !isRefusal(fetched.error)) {
        await markCopy(database, post.id, {failed: true});
        tellUnsent(serverUrl, await post.toApi());
        return fetched;
      }
      if (!(await getCopy(database, post.id))) {
        return {};
      }
      const sent = await send(serverUrl, await post.toApi(), 'error on retryFailedPost');
      return 'error' in sent ? sent : {};
    });
  };
  return remoteAction('retryFailedPost', serverUrl, retry);
}

async function storePendingCopy(
  serverUrl: string,
  {database, operator}: ServerDatabase,
  post: NewPost,
  files: readonly FileInfo[],
  draft: SentDraft | undefined,
): Promise<{copy?: RawPost}> {
  const userId = await getCurrentUserId(database);
  const id = post.pending_post_id || nextPendingId(userId);
  const earlier = await getPostById(database, id);
  if (earlier && !propsOf(earlier).failed) {
    return {};
  }
  // Puts the message below all others in the list, even when this device's clock is slow.
  const newest = await queryNewestPost(database, post.channel_id).fetchFirst();
  const createAt = Math.max(serverNow(serverUrl), (newest?.createAt ?? 0) + 1);
  const attached = files.map((file) => ({...withFileId(file), post_id: id}));
  const copy: RawPost = {
    ...post,
    id,
    pending_post_id: id,
    user_id: userId,
    type: post.type ?? '',
    props: post.props ?? {},
    create_at: createAt,
    // By this device's clock, which decides when sending has taken too long. It must be later than that of a stored
    // copy, or the new copy would not replace it.
    update_at: Math.max(Date.now(), (earlier?.updateAt ?? 0) + 1),
    edit_at: 0,
    delete_at: 0,
    ...(attached.length > 0 && {file_ids: attached.map((file) => file.id)}),
  };
  const changes = [
    attached.length > 0 ? operator.handleFiles({files: attached, prepareRecordsOnly: true}) : [],
    // The empty type keeps the copy out of the channel's chunks, which go by the server's times.
    operator.handlePosts({actionType: '', posts: [copy], prepareRecordsOnly: true}),
    prepareRecentEmojis(serverUrl, database, post.message),
    draft ? prepareSentDraft(database, draft.place, draft.files) : [],
  ];
  await storeChanges(operator, changes, 'createPost - initial');
  return {copy};
}

/** Two messages of one millisecond would share a pending id, and the second would never be sent. */
export function nextPendingId(userId: string): string {
  lastIdTime = Math.max(Date.now(), lastIdTime + 1);
  return `${userId}:${lastIdTime}`;
}

async function prepareRecentEmojis(serverUrl: string, database: Database, message: string) {
  const names = matchEmoticons(message);
  const customEmojis = await queryCustomEmojisByName(database, names).fetch();
  return modelsOf(await addRecentReaction(serverUrl, getValidEmojis(names, customEmojis), {prepareRecordsOnly: true}));
}

/** Gives the server's answer even when it cannot be stored. */
async function send(serverUrl: string, copy: RawPost, logText: string) {
  let isOverdue = false;
  let overdue: ReturnType<typeof setTimeout> | undefined;
  let waiting: ReturnType<typeof setInterval> | undefined;
  const sent = await remoteAction(
    'send',
    serverUrl,
    async ({client, database}) => {
      // While its files upload, or it waits for its turn, the message does not count as failed.
      const mark = () => startDetached(markCopy(database, copy.id, {failed: false}), 'Marking a message that waits');
      waiting = setInterval(mark, POST_TIME_TO_FAIL / 3);
      const post = await uploadWaitingFiles(serverUrl, copy);
      return oneInTurn(JSON.stringify([serverUrl, copy.channel_id, copy.root_id]), async () => {
        clearInterval(waiting);
        if (!(await getCopy(database, copy.id))) {
          throw new Error('The message was deleted, or has arrived, while it waited for its turn.');
        }
        overdue = setTimeout(() => {
          isOverdue = true;
          tellUnsent(serverUrl, copy);
        }, POST_TIME_TO_FAIL);
        const askedAt = preciseNow();
        return {post: await client.createPost({...post, id: '', create_at: 0}), askedAt};
      });
    },
    {logText, logoutCheck: 'off'},
  );
  clearInterval(waiting);
  clearTimeout(overdue);
  if (!('error' in sent)) {
    await storeSentPost(serverUrl, {...sent.post, pending_post_id: copy.id}, sent.askedAt);
    await deleteArrived(serverUrl);
    return sent;
  }
  // These refusals are final, so the message does not stay in the list as a failed one.
  const refusal = getServerError(sent.error);
  if (refusal === ServerErrors.PLUGIN_DISMISSED_POST_ERROR) {
    await removePost(serverUrl, copy);
  } else if (
    refusal === ServerErrors.TOWN_SQUARE_READ_ONLY_ERROR ||
    (refusal === ServerErrors.DELETED_ROOT_POST_ERROR && (await isRootGone(serverUrl, copy.root_id)))
  ) {
    await returnToDraft(serverUrl, copy);
  } else {
    const marked = await localAction('markCopy', serverUrl, async ({database}) => ({
      isMarked: await markCopy(database, copy.id, {failed: true}),
    }));
    if (!('error' in marked) && marked.isMarked && (!isOverdue || isFinal(sent.error))) {
      tellUnsent(serverUrl, copy, sent.error);
    }
  }
  return sent;
}

/**
 * Tells that a message was not sent. The list only marks it, so this is also spoken. A user who is elsewhere, or leaves
 * before they can notice the mark, gets a notice. So does a user who would try again in vain: the notice tells why.
 */
function tellUnsent(serverUrl: string, {channel_id: channelId, root_id: rootId, message}: RawPost, error?: unknown) {
  const isRefused = isFinal(error);
  const telling = localAction('tellUnsent', serverUrl, async ({database}) => {
    const user = await getCurrentUser(database);
    const intl = getIntlShape(user?.locale || undefined);
    const text = isRefused
      ? intl.formatMessage(
          {id: 'mobile.post.refused', defaultMessage: 'Message not sent: {reason}'},
          {reason: getErrorMessage(error, intl)},
        )
      : intl.formatMessage(
          {id: 'mobile.post.failed_spoken', defaultMessage: 'Message not sent: {message}'},
          {message: shortenText(message, SPOKEN_LENGTH)},
        );
    const isInSight = () => getCurrentThreadId() === rootId && (rootId || isReadingChannel(serverUrl, channelId));
    if (!isRefused && isInSight()) {
      announce(text);
      await delay(TIME_TO_NOTICE);
    }
    if (isRefused || !isInSight()) {
      showSnackBar({barType: SNACK_BAR_TYPE.ACTION_FAILED, customMessage: text});
    }
    return {};
  });
  startDetached(telling, 'Telling of an unsent message');
}

/** Whether the same message would be refused again. The end of a session does not count: it is told once. */
function isFinal(error: unknown): boolean {
  return hasWordsForUser(error) && !isPassingFailure(error) && !isUnauthorized(error);
}

/**
 * Whether the thread's root was deleted. Asks for it, since the server gives the same error when it has merely failed
 * to read the thread.
 */
async function isRootGone(serverUrl: string, rootId: string): Promise<boolean> {
  const ask = () => remoteAction('isRootGone', serverUrl, async ({client}) => ({post: await client.getPost(rootId)}));
  const asked = await untilCopied(ask);
  const isGone = 'error' in asked && isNotFound(asked.error);
  if (isGone) {
    await markPostAsDeleted(serverUrl, {id: rootId}, {prepareRecordsOnly: false});
  }
  return isGone;
}

async function returnToDraft(serverUrl: string, {id, channel_id: channelId, root_id: rootId}: RawPost) {
  await withText({serverUrl, channelId, rootId}, (held) =>
    inDraftOrder(serverUrl, channelId, rootId, () =>
      localAction('returnToDraft', serverUrl, async ({database, operator}) => {
        const copy = await getCopy(database, id);
        if (copy) {
          const text = toDisplayMentions(copy.message, EMPTY_MENTION_NAME_INDEX);
          const draft = await getDraft(database, channelId, rootId);
          const marks = {
            ...copy.metadata,
            ...(rootId && {isThreadDeleted: true}),
            ...(isBoRPost(copy) && {borConfig: {...(await firstValueFrom(observeBoRConfig(database))), enabled: true}}),
          };
          await operator.batchRecords(await prepareReturnedDraft(database, [copy], draft, marks), 'returnToDraft');
          held.stored = joinMarkedTexts(text, held.stored);
          changeText(held, (later) => joinMarkedTexts(text, later));
        }
        return {};
      }),
    ),
  );
  showSnackBar({barType: rootId ? SNACK_BAR_TYPE.THREAD_DELETED : SNACK_BAR_TYPE.KEPT_AS_DRAFT});
}

function storeSentPost(serverUrl: string, post: RawPost, askedAt: number) {
  return localAction('storeSentPost', serverUrl, async ({database, operator}) => {
    const isCRTEnabled = await getIsCRTEnabled(database);
    const showsInChannel = !isCRTEnabled || !post.root_id;
    const changes = [
      prepareNewPosts(operator, [post]),
      showsInChannel
        ? updateLastPostAt(serverUrl, post.channel_id, post.create_at, {prepareRecordsOnly: true}).then(modelsOf)
        : [],
      isCRTEnabled ? createThreadFromNewPost(serverUrl, post, {askedAt, prepareRecordsOnly: true}).then(modelsOf) : [],
    ];
    await storeChanges(operator, changes, 'createPost - success');
    startDetached(moveSentFilesToCache(serverUrl, post.id), 'Moving sent files');
    return {};
  });
}

/** False when there is no copy any more: the server's event has replaced it, or the user has deleted it. */
async function markCopy(database: Database, pendingId: string, mark: {failed: boolean}): Promise<boolean> {
  const copy = await getCopy(database, pendingId);
  await copy?.update((row) => {
    row.props = {...row.props, ...mark};
    row.updateAt = Date.now();
  });
  return copy !== undefined;
}

/** Throws when the database cannot be read, which must not look like a missing copy. */
function getCopy(database: Database, pendingId: string) {
  return queryPostsById(database, [pendingId]).where({pendingPostId: pendingId}).fetchFirst();
}
