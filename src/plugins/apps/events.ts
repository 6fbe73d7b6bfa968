import type {WebSocketMessage} from '@/types/websocket';

// Not built yet.
export function handleOpenDialogEvent(_serverUrl: string, _event: WebSocketMessage): void {}
