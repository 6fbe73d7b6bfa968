import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {AgentSelector} from '@/plugins/agents/screens/agent_selector';

export default function AgentsSelectorRoute() {
  return <AgentSelector {...usePropsFromParams<typeof Screens.AGENTS_SELECTOR>()} />;
}
