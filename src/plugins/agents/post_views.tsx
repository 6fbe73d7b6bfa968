import type {ScreenName} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';

// Not built yet.
export function AgentPost(_props: {post: PostModel; currentUserId: string; location: ScreenName}) {
  return null;
}

// Not built yet.
export function AgentMentionReminderPost(_props: {post: PostModel}) {
  return null;
}
