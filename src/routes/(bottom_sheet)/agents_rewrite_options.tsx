import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {RewriteOptions} from '@/plugins/agents/screens/rewrite_options';

export default function AgentsRewriteOptionsRoute() {
  return <RewriteOptions {...usePropsFromParams<typeof Screens.AGENTS_REWRITE_OPTIONS>()} />;
}
