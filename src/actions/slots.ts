import type {RequestGroupLabel} from '@/client/rest/request_options';
import type {Database} from '@/database/records/database';
import {declareSlot} from '@/utils/slot';

/** Fetches what apps offer in a channel, where the server has apps. */
export const fetchChannelBindings = declareSlot(
  'fetchChannelBindings',
  async (_serverUrl: string, _channelId: string, _groupLabel?: RequestGroupLabel): Promise<void> => {},
);

/** Fetches what apps offer in the thread that was opened, whose root stands in this channel. */
export const fetchThreadBindings = declareSlot(
  'fetchThreadBindings',
  async (_serverUrl: string, _channelId: string, _groupLabel?: RequestGroupLabel): Promise<void> => {},
);

/**
 * Opens the dialog that the server announces under this id, now or when the announcement arrives. Its answers go to the
 * channel in which it was asked for.
 */
export const setTriggerId = declareSlot(
  'setTriggerId',
  (_serverUrl: string, _triggerId: string, _channelId: string): void => {},
);

/** Begins to read what a channel shows first, so that its screen need not wait for it. */
export const readPostsAhead = declareSlot('readPostsAhead', (_database: Database, _channelId: string): void => {});
