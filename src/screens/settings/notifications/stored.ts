import {combineLatest, map, type Observable} from 'rxjs';

import {saveNotifyProps} from '@/actions/remote/notify_props';
import {General} from '@/constants/general';
import {Preferences} from '@/constants/preference';
import type {ScreenName} from '@/constants/screens';
import type {UserModel} from '@/database/models/user';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observePreference} from '@/database/queries/preference';
import {observeCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {useServerUrl} from '@/database/server_context';
import {getEmailInterval, getNotificationProps} from '@/utils/notify_props';

import {useSavedChoice} from '../use_saved_choice';

/** For a page whose rows are notification settings just as the server keeps them. */
export function useSavedNotifyProps(screen: ScreenName, user: UserModel) {
  const serverUrl = useServerUrl();
  return useSavedChoice(screen, getNotificationProps(user), (changed) => saveNotifyProps(serverUrl, changed));
}

/** The seconds between e-mails after all settings of the user and the server. */
export function observeEmailInterval(database: Database): Observable<number> {
  const {CATEGORIES, EMAIL_INTERVAL, INTERVAL_NOT_SET} = Preferences;
  return combineLatest([
    observeCurrentUser(database),
    observeConfigBooleanValue(database, 'SendEmailNotifications'),
    observeConfigBooleanValue(database, 'EnableEmailBatching'),
    observePreference(database, CATEGORIES.NOTIFICATIONS, EMAIL_INTERVAL, String(INTERVAL_NOT_SET)),
  ]).pipe(
    map(([user, sendsEmail, batchesEmail, interval]) =>
      getEmailInterval(sendsEmail && getNotificationProps(user).email === 'true', batchesEmail, Number(interval)),
    ),
  );
}

export function repliesAutomatically(user?: UserModel): boolean {
  return user?.status === General.OUT_OF_OFFICE && getNotificationProps(user).auto_responder_active === 'true';
}
