import {createChangeable} from '@/actions/changeable';
import {type ActionResult, requestAction} from '@/actions/frame';
import {updateLocalCustomStatus, updateRecentCustomStatuses, withValidExpiry} from '@/actions/local/custom_status';
import type {Client} from '@/client/rest';
import type {UserModel} from '@/database/models/user';
import type {UserCustomStatus} from '@/types/user';

export const ownCustomStatus = createChangeable<UserCustomStatus | undefined>();

/** Without a status, the present one is cleared. */
export function changeCustomStatus(serverUrl: string, user: UserModel, status?: UserCustomStatus) {
  return ownCustomStatus.change(serverUrl, '', status, async () => {
    const result = await (status ? updateCustomStatus(serverUrl, status) : unsetCustomStatus(serverUrl));
    return 'error' in result ? result : updateLocalCustomStatus(serverUrl, user, status);
  });
}

/** Tells the server only. */
export function updateCustomStatus(serverUrl: string, status: UserCustomStatus) {
  return tellServer('updateCustomStatus', serverUrl, (client) => client.updateCustomStatus(withValidExpiry(status)));
}

export function unsetCustomStatus(serverUrl: string) {
  return tellServer('unsetCustomStatus', serverUrl, (client) => client.unsetCustomStatus());
}

/** The stored list loses the status whatever the server answers. */
export async function removeRecentCustomStatus(serverUrl: string, status: UserCustomStatus) {
  await updateRecentCustomStatuses(serverUrl, status, {remove: true, prepareRecordsOnly: false});
  return tellServer('removeRecentCustomStatus', serverUrl, (client) => client.removeRecentCustomStatus(status));
}

function tellServer(
  name: string,
  serverUrl: string,
  request: (client: Client) => Promise<unknown>,
): Promise<ActionResult> {
  return requestAction(name, serverUrl, (client) => request(client).then(() => ({})), {logoutCheck: 'off'});
}
