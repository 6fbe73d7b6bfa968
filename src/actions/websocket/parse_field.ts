import type {WebSocketMessage} from '@/types/websocket';
import {safeParseJSON} from '@/utils/json';
import {logDebug} from '@/utils/log';

/**
 * The record or list in a field of the event's data, which servers send as it is or as JSON text.
 * Nothing when there is none. What it holds is taken on the server's word, like the answer to a request.
 */
export function parseField<T extends object>({event, data}: WebSocketMessage, name: string): T | undefined {
  const value = safeParseJSON(data[name]);
  if (typeof value === 'object' && value !== null) {
    return value as T;
  }
  if (value) {
    logDebug(`The unreadable field "${name}" of the event "${event}" was dropped.`);
  }
  return undefined;
}
