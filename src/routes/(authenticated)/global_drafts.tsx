import {usePropsFromParams} from '@/managers/navigation/params';
import {GlobalDraftsAndScheduledPosts, type GlobalDraftsProps} from '@/screens/global_drafts';

export default function GlobalDraftsRoute() {
  return <GlobalDraftsAndScheduledPosts {...usePropsFromParams<GlobalDraftsProps>()} />;
}
