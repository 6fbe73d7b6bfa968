import {parseField} from '@/actions/websocket/parse_field';
import {AGENTS_PLUGIN_ID} from '@/constants/plugins';
import {WebsocketEvents} from '@/constants/websocket';
import type {AgentPostUpdate} from '@/types/agent';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {isString} from '@/utils/type_tests';

import {fetchAgents} from './agent_list';
import {refetchConversation} from './conversation';
import {setAgentsVersion} from './entry';
import {streamingStore} from './streaming';

export async function handleAgentsEvents(serverUrl: string, event: WebSocketMessage): Promise<void> {
  if (event.event !== WebsocketEvents.PLUGIN_ENABLED && event.event !== WebsocketEvents.PLUGIN_DISABLED) {
    return;
  }
  const manifest = parseField<{id?: string; version?: string}>(event, 'manifest');
  if (manifest?.id === AGENTS_PLUGIN_ID) {
    const isEnabled = event.event === WebsocketEvents.PLUGIN_ENABLED;
    await Promise.all([setAgentsVersion(serverUrl, isEnabled ? (manifest.version ?? '') : ''), fetchAgents(serverUrl)]);
  }
}

export function handleAgentPostUpdate(serverUrl: string, {data}: WebSocketMessage<AgentPostUpdate>): void {
  streamingStore.handleWebSocketMessage(serverUrl, data);
}

/** Nobody waits for the answer, since the events after this one would wait too. */
export function handleAgentConversationUpdated(serverUrl: string, {data}: WebSocketMessage): void {
  const id = data.conversation_id;
  if (isString(id) && id !== '') {
    startDetached(refetchConversation(serverUrl, id), 'Fetching a conversation');
  }
}
