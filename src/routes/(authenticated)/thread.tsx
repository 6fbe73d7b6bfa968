import {usePropsFromParams} from '@/managers/navigation/params';
import {Thread, type ThreadProps} from '@/screens/thread';

export default function ThreadRoute() {
  return <Thread {...usePropsFromParams<ThreadProps>()} />;
}
