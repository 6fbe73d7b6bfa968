import {General} from '@/constants/general';
import {observeIsChannelAutotranslated} from '@/database/queries/channel';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observePost} from '@/database/queries/post';
import {observeUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import type {PostMetadata} from '@/types/post';
import {postText, propsOf} from '@/utils/post';
import {ensureNumber, ensureString, isRecord} from '@/utils/type_tests';

export type Quote = NonNullable<ReturnType<typeof readQuote>>;

/** Reads the linked post that the server sends along with a post. Nothing if the linked one was deleted. */
export function readQuote(data: unknown) {
  const post = isRecord(data) ? data.post : undefined;
  if (!isRecord(data) || !isRecord(post) || ensureNumber(post.delete_at) > 0 || post.state === 'DELETED') {
    return undefined;
  }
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
    editAt: ensureNumber(post.edit_at),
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
