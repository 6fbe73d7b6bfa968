import {declareSlot} from '@/utils/slot';

/** Replaces a damaged server database by an empty one, and answers whether it did. */
export const attemptServerDatabaseRecovery = declareSlot(
  'attemptServerDatabaseRecovery',
  async (_serverUrl: string, _error: unknown, _source: string, _options?: {resync?: boolean}): Promise<boolean> =>
    false,
);
