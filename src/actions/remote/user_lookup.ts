import {NetworkManager} from '@/client/network_manager';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {SECOND} from '@/constants/durations';
import {General} from '@/constants/general';
import type {RawUser} from '@/types/user';
import {emptyFunction} from '@/utils/functions';
import {chunk} from '@/utils/lists';
import {perServer} from '@/utils/per_server';
import {withTimeLimit} from '@/utils/promises';

type Lookup = {ids: Set<string>; users: Promise<RawUser[]>};

/** The request that is under way until its `turn` is over, and the one that follows it. */
type Line = {sent?: Lookup; turn: Promise<unknown>; next?: Lookup};

const lines = perServer((): Line => ({turn: Promise.resolve()}));

/**
 * Asks the server for these users, and stores nothing. Events name people one by one, and many strangers may come at
 * once: whoever is asked for while a request is under way shares the next one.
 */
export async function lookUpUsers(
  serverUrl: string,
  userIds: readonly string[],
  groupLabel?: RequestGroupLabel,
): Promise<RawUser[]> {
  const line = lines.get(serverUrl);
  const isSent = userIds.every((id) => line.sent?.ids.has(id));
  const lookup = (isSent ? line.sent : line.next) ?? planNext(serverUrl, line, groupLabel);
  userIds.forEach((id) => lookup.ids.add(id));
  return (await lookup.users).filter(({id}) => userIds.includes(id));
}

function planNext(serverUrl: string, line: Line, groupLabel?: RequestGroupLabel): Lookup {
  const next: Lookup = {ids: new Set(), users: line.turn.then(send)};
  line.next = next;
  return next;

  async function send(): Promise<RawUser[]> {
    line.next = undefined;
    const client = NetworkManager.getClient(serverUrl);
    const shares = chunk([...next.ids], General.MAX_IDS_PER_PROFILES_REQUEST);
    const asking = Promise.all(shares.map((ids) => client.getProfilesByIds(ids, {}, groupLabel)));
    line.sent = next;
    // An old connection may stay silent for a minute, while a new one is answered at once.
    line.turn = withTimeLimit(asking, SECOND)
      .catch(emptyFunction)
      .finally(() => {
        line.sent = undefined;
      });
    return (await asking).flat();
  }
}
