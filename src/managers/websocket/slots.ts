import type {RequestGroupLabel} from '@/client/rest/request_options';
import type {WebSocketMessage} from '@/types/websocket';
import {declareSlot} from '@/utils/slot';

// `start_up.ts` joins these to actions/remote/entry (the synchronisations) and actions/websocket/dispatcher.ts (events).

/** Resolves to the error, or to undefined on success. */
type Synchronise = (serverUrl: string, groupLabel?: RequestGroupLabel) => Promise<unknown>;

const noSync: Synchronise = async () => undefined;

export const synchroniseFirst = declareSlot('synchroniseFirst', noSync);
export const synchroniseAfterGap = declareSlot('synchroniseAfterGap', noSync);
/** Runs when a socket has opened without a synchronisation. */
export const catchUpPosts = declareSlot('catchUpPosts', noSync);
export const handleSocketEvent = declareSlot<[serverUrl: string, event: WebSocketMessage], void>(
  'handleSocketEvent',
  () => {},
);
/** During a call, events must also arrive in the background: the host may mute people or record them. */
export const isInCall = declareSlot('isInCall', (): boolean => false);
