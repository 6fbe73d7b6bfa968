import type {ScreenName} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';

// Not built yet.
export function StatusUpdatePost(_props: {post: PostModel; location: ScreenName}) {
  return null;
}

// Not built yet.
export function isStatusUpdatePost(_post: PostModel): boolean {
  return false;
}
