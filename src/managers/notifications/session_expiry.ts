import type {IntlShape} from 'react-intl';

import {HOUR} from '@/constants/durations';
import {NOTIFICATION_TYPE} from '@/constants/push_notification';
import {notifications} from '@/platform/notifications';
import {getIntlShape} from '@/utils/intl';

const HOURS_A_DAY = 24;

/** Gives the notification's id, or 0 for a session that never ends. */
export function scheduleExpiredNotification(
  serverUrl: string,
  {expires_at: fireDate}: {expires_at?: number},
  siteName: string,
  locale?: string,
): number {
  if (!fireDate) {
    return 0;
  }
  const intl = getIntlShape(locale);
  return notifications.post({
    fireDate,
    title: intl.formatMessage({id: 'mobile.session_expired.title', defaultMessage: 'Session Expired'}),
    body: describeLifetime(intl, siteName, Math.ceil(Math.abs(fireDate - Date.now()) / HOUR)),
    payload: {ack_id: serverUrl, server_url: serverUrl, type: NOTIFICATION_TYPE.SESSION},
  });
}

function describeLifetime(intl: IntlShape, siteName: string, hours: number) {
  const values = {siteName, daysCount: Math.floor(hours / HOURS_A_DAY), hoursCount: hours % HOURS_A_DAY};
  if (values.daysCount === 0) {
    return intl.formatMessage(
      {
        id: 'mobile.session_expired_hrs',
        defaultMessage:
          'Please log in to continue receiving notifications. Sessions for {siteName} are configured to expire every {hoursCount, number} {hoursCount, plural, one {hour} other {hours}}.',
      },
      values,
    );
  }
  if (values.hoursCount === 0) {
    return intl.formatMessage(
      {
        id: 'mobile.session_expired_days',
        defaultMessage:
          'Please log in to continue receiving notifications. Sessions for {siteName} are configured to expire every {daysCount, number} {daysCount, plural, one {day} other {days}}.',
      },
      values,
    );
  }
  return intl.formatMessage(
    {
      id: 'mobile.session_expired_days_hrs',
      defaultMessage:
        'Please log in to continue receiving notifications. Sessions for {siteName} are configured to expire every {daysCount, number} {daysCount, plural, one {day} other {days}} and {hoursCount, number} {hoursCount, plural, one {hour} other {hours}}.',
    },
    values,
  );
}
