import {usePropsFromParams} from '@/managers/navigation/params';
import {PostOptions, type PostOptionsProps} from '@/screens/post_options';

export default function PostOptionsRoute() {
  return <PostOptions {...usePropsFromParams<PostOptionsProps>()} />;
}
