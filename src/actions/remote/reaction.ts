import {createChangeable} from '@/actions/changeable';
import {type ActionResult, localAction, modelsOf, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {addRecentReaction} from '@/actions/local/reaction';
import {getLatestInChannel, getLatestInThread} from '@/database/queries/post';
import {queryReactionsForPost} from '@/database/queries/reaction';
import {getCurrentUserId} from '@/database/queries/system';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {getEmojiByName, getEmojiFirstAlias} from '@/utils/emoji/names';

/** Whether the user reacts to a post with an emoji, by `reactionKey`. */
export const ownReactions = createChangeable<boolean>();

export function reactionKey(postId: string, emojiName: string): string {
  return `${postId} ${getEmojiFirstAlias(emojiName)}`;
}

/** The names of the emoji that the user is adding to the post or taking back right now, joined by blanks. */
export function useChangingReactions(serverUrl: string, postId: string): string {
  return ownReactions.useIds(serverUrl, reactionKey(postId, ''));
}

export function addReaction(serverUrl: string, postId: string, emojiName: string): Promise<ActionResult> {
  return ownReactions.change(serverUrl, reactionKey(postId, emojiName), true, () =>
    sendReaction(serverUrl, postId, emojiName),
  );
}

export function removeReaction(serverUrl: string, postId: string, emojiName: string): Promise<ActionResult> {
  return ownReactions.change(serverUrl, reactionKey(postId, emojiName), false, () =>
    takeReactionBack(serverUrl, postId, emojiName),
  );
}

function sendReaction(serverUrl: string, postId: string, emojiName: string) {
  return remoteAction('addReaction', serverUrl, async ({client, database, operator}) => {
    const {userId, alias, stored} = await findOwnReaction(database, postId, emojiName);
    if (await stored.fetchFirst()) {
      return {reaction: {user_id: userId, post_id: postId, emoji_name: alias, create_at: 0}};
    }
    const reaction = await client.addReaction(userId, postId, alias);
    // The server has the reaction, also when this device is too full to store it.
    await localAction('sendReaction', serverUrl, async () => {
      const postsReactions = [{post_id: postId, reactions: [reaction]}];
      const changes = [
        operator.handleReactions({postsReactions, skipSync: true, prepareRecordsOnly: true}),
        addRecentReaction(serverUrl, [emojiName], {prepareRecordsOnly: true}).then(modelsOf),
      ];
      await storeChanges(operator, changes, 'addReaction');
      return {};
    });
    return {reaction};
  });
}

function takeReactionBack(serverUrl: string, postId: string, emojiName: string) {
  return remoteAction('removeReaction', serverUrl, async ({client, database, operator}) => {
    const {userId, alias, stored} = await findOwnReaction(database, postId, emojiName);
    const storedNames = (await stored.fetch()).map((reaction) => reaction.emojiName);
    const names = storedNames.length > 0 ? storedNames : [alias];
    await Promise.all(names.map((name) => client.removeReaction(userId, postId, name)));
    await operator.removeReactions(await stored.fetch());
    return {};
  });
}

export async function toggleReaction(serverUrl: string, postId: string, emojiName: string): Promise<ActionResult> {
  const result = await getIsReactionAlreadyAddedToPost(serverUrl, postId, emojiName);
  if ('error' in result) {
    return result;
  }
  const isAdded = ownReactions.latest(serverUrl, reactionKey(postId, emojiName), result.isAdded);
  return (isAdded ? removeReaction : addReaction)(serverUrl, postId, emojiName);
}

function getIsReactionAlreadyAddedToPost(serverUrl: string, postId: string, emojiName: string) {
  return localAction('getIsReactionAlreadyAddedToPost', serverUrl, async ({database}) => {
    const {stored} = await findOwnReaction(database, postId, emojiName);
    return {isAdded: (await stored.fetchCount()) > 0};
  });
}

/** For "+:smile:" in the composer: reacts to the last post that its thread, or else its channel, shows. */
export function handleReactionToLatestPost(
  serverUrl: string,
  emojiName: string,
  add: boolean,
  {channelId = '', rootId}: {channelId?: string; rootId?: string},
) {
  return remoteAction('handleReactionToLatestPost', serverUrl, async ({database}): Promise<ActionResult> => {
    const post = await (rootId ? getLatestInThread(database, rootId) : getLatestInChannel(database, channelId));
    if (!post) {
      throw new Error('Post not found');
    }
    return (add ? addReaction : removeReaction)(serverUrl, post.id, emojiName);
  });
}

async function findOwnReaction(database: Database, postId: string, emojiName: string) {
  const userId = await getCurrentUserId(database);
  const alias = getEmojiFirstAlias(emojiName);
  // Another client may have sent the reaction under another name of the emoji.
  const names = getEmojiByName(emojiName)?.short_names ?? [alias];
  return {userId, alias, stored: queryReactionsForPost(database, postId).where({userId, emojiName: oneOf(names)})};
}
