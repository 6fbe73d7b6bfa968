import {type ActionResult, remoteAction} from '@/actions/frame';
import {General} from '@/constants/general';
import {queryUsersById} from '@/database/queries/user';
import type {RawUser, RawUserStatus} from '@/types/user';
import {startDetached} from '@/utils/detached';
import {chunk} from '@/utils/lists';
import {settled} from '@/utils/promises';
import {serverQueue} from '@/utils/server_queue';

import {fetchUsersByIds, fetchUsersByUsernames} from './user';

// For views to call while they draw: a screenful of calls becomes one request.

export const fetchStatusInBatch = serverQueue({waitMs: 200, send: fetchStatusByIds});
export const fetchUserByIdBatched = serverQueue({waitMs: 500, send: (url, ids) => fetchUsersByIds(url, ids)});

/** Whoever is in no answer counts as offline, also after a failed request. */
export async function fetchStatusByIds(
  serverUrl: string,
  userIds: readonly string[],
  fetchOnly = false,
): Promise<ActionResult<{statuses: RawUserStatus[]}>> {
  if (userIds.length === 0) {
    return {statuses: []};
  }
  return remoteAction('fetchStatusByIds', serverUrl, async ({client, database, operator}) => {
    const shares = chunk(userIds, General.MAX_IDS_PER_STATUS_REQUEST);
    const statuses = (await settled(shares.map((ids) => client.getStatusesByIds(ids)))).flat();
    if (!fetchOnly) {
      const statusById = new Map(statuses.map(({user_id, status}) => [user_id, status]));
      const changes = (await queryUsersById(database, userIds).fetch()).flatMap((user) => {
        const status = statusById.get(user.id) ?? General.OFFLINE;
        return status === user.status ? [] : user.prepareStatus(status);
      });
      await operator.batchRecords(changes, 'fetchStatusByIds');
    }
    return {statuses};
  });
}

/** The users who were not stored; their statuses follow. Without `users` the request has failed. */
export async function fetchMissingProfilesByIds(serverUrl: string, userIds: readonly string[]) {
  return followWithStatuses(serverUrl, await fetchUsersByIds(serverUrl, userIds));
}

export async function fetchMissingProfilesByUsernames(serverUrl: string, usernames: readonly string[]) {
  return followWithStatuses(serverUrl, await fetchUsersByUsernames(serverUrl, usernames));
}

function followWithStatuses(serverUrl: string, fetched: ActionResult<{users: RawUser[]}>): {users?: RawUser[]} {
  if ('error' in fetched) {
    return {};
  }
  const userIds = fetched.users.map(({id}) => id);
  startDetached(fetchStatusByIds(serverUrl, userIds), 'fetchStatusByIds');
  return {users: fetched.users};
}
