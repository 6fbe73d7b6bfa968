import type {RequestGroupLabel} from '@/client/rest/request_options';
import {declareSlot} from '@/utils/slot';

/** Fetches what apps offer in a channel, where the server has apps. */
export const refreshBindings = declareSlot(
  'refreshBindings',
  async (_serverUrl: string, _channelId: string, _groupLabel?: RequestGroupLabel): Promise<void> => {},
);
