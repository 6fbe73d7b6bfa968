import {usePropsFromParams} from '@/managers/navigation/params';
import {type DraftOptionsProps, DraftScheduledPostOptions} from '@/screens/global_drafts/options';

export default function DraftScheduledPostOptionsRoute() {
  return <DraftScheduledPostOptions {...usePropsFromParams<DraftOptionsProps>()} />;
}
