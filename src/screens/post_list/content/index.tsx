import type {ScreenName} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';

// Not built yet.
export function Content(_props: {
  post: PostModel;
  location: ScreenName;
  isReplyPost: boolean;
  layoutWidth: number;
  qxBlocksEnabled: boolean;
}) {
  return null;
}
