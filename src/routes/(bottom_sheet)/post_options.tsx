import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {PostOptions} from '@/screens/post_options';

export default function PostOptionsRoute() {
  return <PostOptions {...usePropsFromParams<typeof Screens.POST_OPTIONS>()} />;
}
