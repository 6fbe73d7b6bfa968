import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {DialogRouter} from '@/plugins/apps/screens/dialog_router';

export default function DialogRouterRoute() {
  return <DialogRouter {...usePropsFromParams<typeof Screens.DIALOG_ROUTER>()} />;
}
