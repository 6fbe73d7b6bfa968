import type {EventRow} from '@/actions/websocket/handler';

// Not built yet.
/** The calls plugin's rows of the event table, one for each `WebsocketEvents.CALLS_...`. */
export const CALL_EVENT_ROWS: readonly EventRow[] = [];
