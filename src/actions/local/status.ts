import {localAction} from '@/actions/frame';
import {getCurrentUser} from '@/database/queries/user';

export function setCurrentUserStatus(serverUrl: string, status: string) {
  return localAction('setCurrentUserStatus', serverUrl, async ({database, operator}) => {
    const user = await getCurrentUser(database);
    if (!user) {
      throw new Error(`No current user for ${serverUrl}`);
    }
    if (user.status !== status) {
      await operator.batchRecords([user.prepareStatus(status)], 'setCurrentUserStatus');
    }
    return {};
  });
}
