import type {WebSocketMessage} from '@/types/websocket';

// Not built yet.
export function handleTactoraEvents(_serverUrl: string, _event: WebSocketMessage): void {}
