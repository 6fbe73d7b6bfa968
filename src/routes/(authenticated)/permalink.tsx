import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {Permalink} from '@/screens/permalink';

export default function PermalinkRoute() {
  const props = usePropsFromParams<typeof Screens.PERMALINK>();
  return <Permalink key={props.postId} {...props} />;
}
