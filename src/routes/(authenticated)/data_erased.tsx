import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {DataErased} from '@/screens/data_erased';

export default function DataErasedRoute() {
  return <DataErased {...usePropsFromParams<typeof Screens.DATA_ERASED>()} />;
}
