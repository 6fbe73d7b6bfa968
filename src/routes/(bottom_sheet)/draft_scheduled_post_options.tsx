import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {DraftScheduledPostOptions} from '@/screens/global_drafts/options';

export default function DraftScheduledPostOptionsRoute() {
  return <DraftScheduledPostOptions {...usePropsFromParams<typeof Screens.DRAFT_SCHEDULED_POST_OPTIONS>()} />;
}
