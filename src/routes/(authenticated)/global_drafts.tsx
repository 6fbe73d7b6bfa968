import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {GlobalDraftsAndScheduledPosts} from '@/screens/global_drafts';

export default function GlobalDraftsRoute() {
  return <GlobalDraftsAndScheduledPosts {...usePropsFromParams<typeof Screens.GLOBAL_DRAFTS>()} />;
}
