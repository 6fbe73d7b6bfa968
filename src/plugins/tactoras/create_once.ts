import {MINUTE} from '@/constants/durations';
import {isPassingFailure} from '@/utils/errors';
import {ExpiringMap} from '@/utils/expiring_map';
import {perServer} from '@/utils/per_server';

type Creation<Entry, Created> = {
  /** Lists all entries of the kind that the server has, or at least the newest. */
  list: () => Promise<readonly Entry[]>;
  /** Whether an entry of the list, which was not there before, is the one that was to be created. */
  isIt: (entry: Entry) => boolean | Promise<boolean>;
  create: () => Promise<Created>;
};

/** After this time, the same words count as a new wish, and not as a second attempt. */
const LIFETIME = 5 * MINUTE;

/** After an attempt without an answer: the ids that the server had before it. The key tells what was to be created. */
const unanswered = perServer(
  () => new ExpiringMap<readonly string[]>(LIFETIME),
  (attempts) => attempts.clear(),
);

/**
 * Creates something that a second request would create twice. When no answer comes, the server may have created it all
 * the same. So it is looked for before the failure is reported, and again before another attempt.
 */
export async function createOnce<Entry extends {id: string}, Created>(
  serverUrl: string,
  wish: readonly unknown[],
  {list, isIt, create}: Creation<Entry, Created>,
): Promise<Entry | Created> {
  const attempts = unanswered.get(serverUrl);
  const key = JSON.stringify(wish);
  const earlierAttempt = attempts.get(key);
  const before = earlierAttempt ?? (await list()).map(({id}) => id);

  async function findArrived() {
    for (const entry of await list()) {
      if (!before.includes(entry.id) && (await isIt(entry))) {
        attempts.delete(key);
        return entry;
      }
    }
    return undefined;
  }

  const arrived = earlierAttempt && (await findArrived());
  if (arrived) {
    return arrived;
  }
  try {
    const created = await create();
    attempts.delete(key);
    return created;
  } catch (error) {
    if (isPassingFailure(error)) {
      attempts.set(key, before);
      const found = await findArrived().catch(() => undefined);
      if (found) {
        return found;
      }
    }
    throw error;
  }
}
