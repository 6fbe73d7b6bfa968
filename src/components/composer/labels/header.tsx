import type {BurnOnReadConfig} from '@/types/draft';
import type {PostPriority} from '@/types/post';

type Props = {postPriority: PostPriority; postBoRConfig?: BurnOnReadConfig; noMentionsError: boolean};

// Not built yet.
export function DraftInputHeader(_props: Props) {
  return null;
}
