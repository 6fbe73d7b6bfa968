import {General} from '@/constants/general';
import type {ScreenName} from '@/constants/screens';
import {useObserved, useRecord} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeChannel} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import {propsOf} from '@/utils/post';
import {select} from '@/utils/select';
import {isString} from '@/utils/type_tests';

import {ConversationAnswer} from './answer/conversation_answer';
import {PostAnswer} from './answer/post_answer';

export {AgentMentionReminderPost} from './answer/mention_reminder';

/** The body of an agent's post. Only it is drawn anew while the agent writes. */
export function AgentPost(props: {post: PostModel; currentUserId: string; location: ScreenName}) {
  const post = useRecord(props.post);
  const {database} = useServer();
  const isDM = useObserved(
    () => select(observeChannel(database, post.channelId), (channel) => channel?.type === General.DM_CHANNEL),
    [database, post.channelId],
  );
  const {conversation_id: conversationId} = propsOf(post);
  const shown = {...props, isDM: Boolean(isDM)};
  return isString(conversationId) && conversationId !== '' ? (
    <ConversationAnswer {...shown} conversationId={conversationId} />
  ) : (
    <PostAnswer {...shown} />
  );
}
