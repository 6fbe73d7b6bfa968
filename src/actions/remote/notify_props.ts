import {localAction} from '@/actions/frame';
import {getCurrentUser} from '@/database/queries/user';
import type {UserNotifyProps} from '@/types/user';
import {inOrder} from '@/utils/in_order';
import {getNotificationProps} from '@/utils/notify_props';

import {updateMe} from './current_user';

const inSaveOrder = inOrder();

/**
 * Replaces the given notification settings of the user. The server takes only the whole record, so each save waits for
 * the one before it, or it would send back old values.
 */
export function saveNotifyProps(serverUrl: string, changes: UserNotifyProps) {
  return inSaveOrder([serverUrl], () =>
    localAction('saveNotifyProps', serverUrl, async ({database}) => {
      const user = await getCurrentUser(database);
      return user ? updateMe(serverUrl, {notify_props: {...getNotificationProps(user), ...changes}}) : {};
    }),
  );
}
