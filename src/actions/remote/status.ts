import {createChangeable} from '@/actions/changeable';
import {type ActionResult, remoteAction, requestAction} from '@/actions/frame';
import {updateLocalUser} from '@/actions/local/user';
import {General} from '@/constants/general';
import {queryUsersById} from '@/database/queries/user';
import type {RawUserStatus} from '@/types/user';
import {isUnauthorized} from '@/utils/errors';
import {chunk} from '@/utils/lists';
import {serverQueue} from '@/utils/server_queue';

/** For views to call while they draw: a screenful of calls becomes one request. */
export const fetchStatusInBatch = serverQueue({waitMs: 200, send: fetchStatusByIds});

export const ownPresence = createChangeable<string>();

export function setStatus(serverUrl: string, status: RawUserStatus) {
  return ownPresence.change(serverUrl, '', status.status, () =>
    requestAction('setStatus', serverUrl, async (client) => {
      const data = await client.updateStatus(status);
      await updateLocalUser(serverUrl, {status: status.status});
      return {data};
    }),
  );
}

/** Users without a status in the answers count as offline. So do those of a failed request. */
export async function fetchStatusByIds(
  serverUrl: string,
  userIds: readonly string[],
): Promise<ActionResult<{statuses: RawUserStatus[]}>> {
  if (userIds.length === 0) {
    return {statuses: []};
  }
  return remoteAction('fetchStatusByIds', serverUrl, async ({client, database, operator}) => {
    const shares = chunk(userIds, General.MAX_IDS_PER_STATUS_REQUEST);
    const statuses = (await Promise.all(shares.map((ids) => client.getStatusesByIds(ids).catch(skipShare)))).flat();
    const statusById = new Map(statuses.map(({user_id, status}) => [user_id, status]));
    const changes = (await queryUsersById(database, userIds).fetch()).flatMap((user) => {
      const status = statusById.get(user.id) ?? General.OFFLINE;
      return status === user.status ? [] : user.prepareStatus(status);
    });
    await operator.batchRecords(changes, 'fetchStatusByIds');
    return {statuses};
  });
}

/**
 * Gives no statuses in place of those that could not be fetched. But a refused session must be noticed: while the user
 * only reads, no other request would show it.
 */
function skipShare(error: unknown): RawUserStatus[] {
  if (isUnauthorized(error)) {
    throw error;
  }
  return [];
}
