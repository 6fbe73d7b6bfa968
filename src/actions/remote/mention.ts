import {localAction} from '@/actions/frame';
import {queryGroupsByNames} from '@/database/queries/group';
import {queryUsersByUsername} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {logDebug} from '@/utils/log';
import {perServer} from '@/utils/per_server';
import {serverQueue} from '@/utils/server_queue';

import {fetchGroupsByNames} from './group';
import {fetchUsersByUsernames} from './user';

/** Names that belong neither to a user nor to a group. They are not looked up again. */
const namesOfNobody = perServer(() => new Set<string>());

/** For mentions to call while they are drawn: a screenful of calls becomes one lookup. */
export const fetchUserOrGroupsByMentionsInBatch = serverQueue({waitMs: 200, send: fetchUserOrGroupsByMentionNames});

/** Fetches the users behind the names, and for the remaining names the groups. */
export function fetchUserOrGroupsByMentionNames(serverUrl: string, names: readonly string[]) {
  return localAction(
    'fetchUserOrGroupsByMentionNames',
    serverUrl,
    async ({database}) => {
      const nobody = namesOfNobody.get(serverUrl);
      const wanted = names.filter((name) => !nobody.has(name));
      const users = await fetchUsersByUsernames(serverUrl, wanted);
      const ofNoUser = await namesNotStored(database, wanted);
      const groups = ofNoUser.length > 0 ? await fetchGroupsByNames(serverUrl, ofNoUser) : [];
      if ('error' in users) {
        return {users: undefined};
      }
      if (!('error' in groups)) {
        (await namesNotStored(database, ofNoUser)).forEach((name) => nobody.add(name));
      }
      return users;
    },
    {log: logDebug, logText: 'error on fetchUserOrGroupsByMentionNames'},
  );
}

async function namesNotStored(database: Database, names: string[]): Promise<string[]> {
  const [users, groups] = await Promise.all([
    queryUsersByUsername(database, names).fetch(),
    queryGroupsByNames(database, names).fetch(),
  ]);
  const stored = new Set([...users.map(({username}) => username), ...groups.map(({name}) => name)]);
  return names.filter((name) => !stored.has(name));
}
