import type {ScreenName} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';

// Not built yet.
export function EmbeddedBindings(_props: {post: PostModel; location: ScreenName}) {
  return null;
}
