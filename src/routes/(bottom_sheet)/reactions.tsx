import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {ReactionsScreen} from '@/screens/reactions';

export default function ReactionsRoute() {
  return <ReactionsScreen {...usePropsFromParams<typeof Screens.REACTIONS>()} />;
}
