import {usePropsFromParams} from '@/managers/navigation/params';
import {ThreadOptions, type ThreadOptionsProps} from '@/screens/post_options/thread_options';

export default function ThreadOptionsRoute() {
  return <ThreadOptions {...usePropsFromParams<ThreadOptionsProps>()} />;
}
