import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {AppsForm} from '@/plugins/apps/screens/apps_form';

export default function AppsFormRoute() {
  return <AppsForm {...usePropsFromParams<typeof Screens.APPS_FORM>()} />;
}
