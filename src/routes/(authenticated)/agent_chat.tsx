export {AgentChat as default} from '@/plugins/agents/screens/agent_chat';
