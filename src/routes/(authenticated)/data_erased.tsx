import {usePropsFromParams} from '@/managers/navigation/params';
import {DataErased, type DataErasedProps} from '@/screens/data_erased';

export default function DataErasedRoute() {
  return <DataErased {...usePropsFromParams<DataErasedProps>()} />;
}
