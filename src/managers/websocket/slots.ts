import type {RequestGroupLabel} from '@/client/rest/request_options';
import type {WebSocketMessage} from '@/types/websocket';
import {declareSlot} from '@/utils/slot';

/** Resolves to the error, or to undefined on success. */
type Synchronise = (serverUrl: string, groupLabel?: RequestGroupLabel) => Promise<unknown>;

const noSync: Synchronise = async () => undefined;

export const handleFirstConnect = declareSlot('handleFirstConnect', noSync);
export const handleReconnect = declareSlot('handleReconnect', noSync);
/** Runs when a socket has opened without a synchronisation. */
export const handleResumption = declareSlot('handleResumption', noSync);
export const handleWebSocketEvent = declareSlot<[serverUrl: string, event: WebSocketMessage], void>(
  'handleWebSocketEvent',
  () => {},
);
/** During a call, events must also arrive in the background: the host may mute people or record them. */
export const isInCall = declareSlot('isInCall', (): boolean => false);
