import type {ReactionsProps} from '@/managers/navigation/openers';
import {usePropsFromParams} from '@/managers/navigation/params';
import {ReactionsScreen} from '@/screens/reactions';

export default function ReactionsRoute() {
  return <ReactionsScreen {...usePropsFromParams<ReactionsProps>()} />;
}
