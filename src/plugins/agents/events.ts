import type {WebSocketMessage} from '@/types/websocket';

// Not built yet.
export function handleAgentsEvents(_serverUrl: string, _event: WebSocketMessage): void {}

// Not built yet.
export function handleAgentPostUpdate(_serverUrl: string, _event: WebSocketMessage): void {}

// Not built yet.
export function handleAgentConversationUpdated(_serverUrl: string, _event: WebSocketMessage): void {}
