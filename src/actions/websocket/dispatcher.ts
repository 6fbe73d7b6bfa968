import type {WebSocketMessage} from '@/types/websocket';
import {logDebug} from '@/utils/log';

import {EVENT_HANDLERS, handlersOf} from './events';
import type {EventHandler} from './handler';

/** Starts the event's handlers and waits for none. Their failures end here, so no handler needs to catch its own. */
export function handleWebSocketEvent(serverUrl: string, event: WebSocketMessage): void {
  // Plugins also send events that only their own clients know.
  if (!EVENT_HANDLERS.has(event.event) && !event.event.startsWith('custom_')) {
    logDebug(`The unknown event "${event.event}" was dropped.`);
  }
  for (const handle of handlersOf(event.event)) {
    run(handle, serverUrl, event).catch((error: unknown) => logDebug(`cannot handle event "${event.event}"`, error));
  }
}

async function run(handle: EventHandler, serverUrl: string, event: WebSocketMessage) {
  await handle(serverUrl, event);
}
