import {emptyFunction} from '@/utils/functions';

import {nextNoticeId, signals, subscriptions} from './common';
import type {Notifications} from './index';

/** No server can push to the page, and it shows no notices of its own. */
export const driver: Notifications = {
  ...subscriptions,
  receivesPush: false,
  register: () => signals.registered.emit({deviceToken: ''}),
  isRegistered: async () => false,
  checkPermission: async () => 'unavailable',
  requestPermissions: async () => false,
  getInitialNotification: async () => undefined,
  post: nextNoticeId,
  cancel: emptyFunction,
  describe: async () => {},
  removeDelivered: emptyFunction,
};
