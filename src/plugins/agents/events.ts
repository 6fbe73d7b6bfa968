import type {EventRow} from '@/actions/websocket/handler';
import {WebsocketEvents as Event} from '@/constants/websocket';
import type {AgentPostUpdate} from '@/types/agent';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {isString} from '@/utils/type_tests';

import {refetchConversation} from './conversation';
import {streamingStore} from './streaming';

/** The agents plugin's rows of the event table. */
export const AGENT_EVENT_ROWS: readonly EventRow[] = [
  [Event.AGENTS_CONVERSATION_UPDATED, [handleAgentConversationUpdated]],
  [Event.AGENTS_POST_UPDATE, [handleAgentPostUpdate]],
  [Event.AGENTS_TOOL_CALL_STATUS, [handleAgentPostUpdate]],
];

function handleAgentPostUpdate(serverUrl: string, {data}: WebSocketMessage<AgentPostUpdate>): void {
  streamingStore.handleWebSocketMessage(serverUrl, data);
}

/** Does not wait for the fetch, because the events after this one would have to wait, too. */
function handleAgentConversationUpdated(serverUrl: string, {data}: WebSocketMessage): void {
  const id = data.conversation_id;
  if (isString(id) && id !== '') {
    startDetached(refetchConversation(serverUrl, id), 'Fetching a conversation');
  }
}
