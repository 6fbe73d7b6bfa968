import {removePost} from '@/actions/local/post';
import {inTurnOf} from '@/actions/turns';
import {POSTS} from '@/constants/action_type';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getPostById} from '@/database/queries/post';
import {getCurrentUserId} from '@/database/queries/system';
import type {RawPost} from '@/types/post';
import type {WebSocketMessage} from '@/types/websocket';
import {isBoRPost, isOwnBoRPost} from '@/utils/burn_on_read';
import {safeParseJSONStringArray} from '@/utils/json';
import {unique} from '@/utils/lists';

import {parseField} from './parse_field';
import {handleNewPostEvent, handlePostEdited} from './post';

/** The event names only those who have just revealed the post. They are added to those who did so before. */
export async function handleBoRPostRevealedEvent(serverUrl: string, event: WebSocketMessage) {
  const post = parseField<RawPost>(event, 'post');
  if (!post) {
    return;
  }
  const stored = await getPostById(getServerDatabaseAndOperator(serverUrl).database, post.id);
  if (!stored) {
    await handleNewPostEvent(serverUrl, event);
    return;
  }
  const recipients = unique([
    ...(stored.metadata?.recipients ?? []),
    ...safeParseJSONStringArray(event.data.recipients),
  ]);
  const revealed = {...post, metadata: {...post.metadata, recipients}};
  await handlePostEdited(serverUrl, {...event, data: {...event.data, post: revealed}});
}

export async function handleBoRPostBurnedEvent(serverUrl: string, {data}: WebSocketMessage<{post_id: string}>) {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const post = await getPostById(database, data.post_id);
  if (!post) {
    operator.noteDeletedPosts([data.post_id]);
  } else if (isBoRPost(post)) {
    await removePost(serverUrl, post);
  }
}

/** Once everybody has revealed the post, it also expires for its author. */
export async function handleBoRPostAllRevealed(
  serverUrl: string,
  {data}: WebSocketMessage<{post_id: string; sender_expire_at: number}>,
) {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const stored = await getPostById(database, data.post_id);
  if (!stored || !isOwnBoRPost(stored, await getCurrentUserId(database))) {
    return;
  }
  // The event names no channel, so it takes its turn only here. A reveal may still wait, and would overwrite the time.
  await inTurnOf(serverUrl, [stored.channelId], async () => {
    const post = await stored.toApi();
    await operator.handlePosts({
      actionType: POSTS.RECEIVED_NEW,
      order: [post.id],
      posts: [{...post, metadata: {...post.metadata, expire_at: data.sender_expire_at}}],
      prepareRecordsOnly: false,
    });
  });
}
