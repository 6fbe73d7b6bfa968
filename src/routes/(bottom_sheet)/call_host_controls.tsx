import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {HostControls} from '@/plugins/calls/screens/host_controls';

export default function CallHostControlsRoute() {
  return <HostControls {...usePropsFromParams<typeof Screens.CALL_HOST_CONTROLS>()} />;
}
