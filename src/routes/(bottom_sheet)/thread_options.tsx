import {usePropsFromParams} from '@/managers/navigation/params';
import {ThreadOptions, type ThreadOptionsProps} from '@/screens/thread_options';

export default function ThreadOptionsRoute() {
  return <ThreadOptions {...usePropsFromParams<ThreadOptionsProps>()} />;
}
