import {General} from '@/constants/general';
import type {PostModel} from '@/database/models/post';
import {observeIsChannelAutotranslated} from '@/database/queries/channel';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observePost} from '@/database/queries/post';
import {observeUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import type {PostMetadata} from '@/types/post';
import {postText, propsOf} from '@/utils/post';
import {ensureNumber, ensureString, isRecord} from '@/utils/type_tests';

export type Quote = NonNullable<ReturnType<typeof readQuote>>;

/**
 * Reads the linked post that the server sends along with a post. Nothing if the linked one was deleted. An edit sends
 * nothing along anew, so the text is that of the `stored` post if that is newer.
 */
export function readQuote(data: unknown, stored?: PostModel) {
  const copy = isRecord(data) ? data.post : undefined;
  if (!isRecord(data) || !isRecord(copy) || ensureNumber(copy.delete_at) > 0 || copy.state === 'DELETED') {
    return undefined;
  }
  const post = stored && stored.editAt > ensureNumber(copy.edit_at) ? {...copy, ...textOf(stored, copy)} : copy;
  const props = propsOf(post);
  const metadata: PostMetadata = isRecord(post.metadata) ? post.metadata : {};
  return {
    postId: ensureString(data.post_id),
    teamName: ensureString(data.team_name),
    channelId: ensureString(data.channel_id),
    channelName: ensureString(data.channel_display_name),
    isDirect: data.channel_type === General.DM_CHANNEL,
    userId: ensureString(post.user_id),
    type: ensureString(post.type),
    message: postText({message: ensureString(post.message), props}),
    props,
    createAt: ensureNumber(post.create_at),
    isEdited: ensureNumber(post.edit_at) > 0,
    metadata,
  };
}

/** Observes what the database knows about a linked post. */
export function observeQuoted(
  database: Database,
  {postId, userId, channelId}: Pick<Quote, 'postId' | 'userId' | 'channelId'>,
) {
  return {
    isEnabled: observeConfigBooleanValue(database, 'EnablePermalinkPreviews'),
    isTranslated: observeIsChannelAutotranslated(database, channelId),
    author: observeUser(database, userId),
    post: observePost(database, postId),
  };
}

function textOf({message, props, editAt, metadata}: PostModel, copy: Record<string, unknown>) {
  const files = isRecord(copy.metadata) ? copy.metadata.files : undefined;
  return {message, props, edit_at: editAt, metadata: {...metadata, files}};
}
