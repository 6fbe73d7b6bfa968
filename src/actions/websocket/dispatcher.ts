import type {WebSocketMessage} from '@/types/websocket';
import {logDebug} from '@/utils/log';

import {EVENT_HANDLERS, EVERY_EVENT_HANDLERS} from './events';
import type {EventHandler} from './handler';

/** Starts the event's handlers and waits for none. Their failures end here, so no handler needs to catch its own. */
export function handleWebSocketEvent(serverUrl: string, event: WebSocketMessage): void {
  const handlers = EVENT_HANDLERS.get(event.event);
  if (!handlers && !event.event.startsWith('custom_')) {
    logDebug(`The unknown event "${event.event}" was dropped.`);
  }
  for (const handle of [...(handlers ?? []), ...EVERY_EVENT_HANDLERS]) {
    run(handle, serverUrl, event).catch((error: unknown) => logDebug(`cannot handle event "${event.event}"`, error));
  }
}

async function run(handle: EventHandler, serverUrl: string, event: WebSocketMessage) {
  await handle(serverUrl, event);
}
