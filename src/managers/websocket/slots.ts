import type {RequestGroupLabel} from '@/client/rest/request_options';
import type {WebSocketMessage} from '@/types/websocket';
import {declareSlot} from '@/utils/slot';

// `start_up.ts` joins these to actions/remote/entry (the synchronisations) and actions/websocket/dispatcher.ts (events).

/** Resolves to its error, or to nothing when it succeeded. */
type Synchronise = (serverUrl: string, groupLabel?: RequestGroupLabel) => Promise<unknown>;

const noSync: Synchronise = async () => undefined;

export const onFirstConnect = declareSlot('onFirstConnect', noSync);
export const onReconnect = declareSlot('onReconnect', noSync);
/** The socket has opened, and no synchronisation follows. */
export const onResume = declareSlot('onResume', noSync);
export const onSocketEvent = declareSlot<[serverUrl: string, event: WebSocketMessage], void>('onSocketEvent', () => {});
/** Its events must arrive also in the background: the host mutes people, and tells them that they are recorded. */
export const isInCall = declareSlot('isInCall', (): boolean => false);
