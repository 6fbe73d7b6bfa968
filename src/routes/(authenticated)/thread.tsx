import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {Thread} from '@/screens/thread';

export default function ThreadRoute() {
  return <Thread {...usePropsFromParams<typeof Screens.THREAD>()} />;
}
