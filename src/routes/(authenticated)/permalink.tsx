import {usePropsFromParams} from '@/managers/navigation/params';
import {Permalink, type PermalinkProps} from '@/screens/permalink';

export default function PermalinkRoute() {
  const props = usePropsFromParams<PermalinkProps>();
  return <Permalink key={props.postId} {...props} />;
}
