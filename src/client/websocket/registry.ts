// Not built yet.
/** The socket client of each server, for code that stands below the websocket manager. */
export const socketClients = new Map<string, {close(stop: boolean): void}>();
