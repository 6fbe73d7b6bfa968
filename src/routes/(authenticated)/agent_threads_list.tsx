export {AgentThreadsList as default} from '@/plugins/agents/screens/agent_threads_list';
