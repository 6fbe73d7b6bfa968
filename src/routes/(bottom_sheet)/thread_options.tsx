import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {ThreadOptions} from '@/screens/post_options/thread_options';

export default function ThreadOptionsRoute() {
  return <ThreadOptions {...usePropsFromParams<typeof Screens.THREAD_OPTIONS>()} />;
}
