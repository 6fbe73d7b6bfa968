import type {ScreenName} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';

// Not built yet.
export function Acknowledgements(_props: {post: PostModel; location: ScreenName; hasReactions: boolean}) {
  return null;
}
