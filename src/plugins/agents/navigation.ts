import {Screens} from '@/constants/screens';
import {navigateToScreen} from '@/managers/navigation/navigate';

export function goToAgentChat(): void {
  navigateToScreen(Screens.AGENT_CHAT);
}
