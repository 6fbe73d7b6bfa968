import {defineMessages, type MessageDescriptor} from 'react-intl';

import {Calls} from '@/constants/call';
import {Preferences} from '@/constants/preference';
import type {UserModel} from '@/database/models/user';
import type {UserNotifyProps} from '@/types/user';

const {INTERVAL_FIFTEEN_MINUTES, INTERVAL_HOUR, INTERVAL_IMMEDIATE, INTERVAL_NEVER} = Preferences;

const messages = defineMessages({
  fifteenMinutes: {id: 'notification_settings.email.fifteenMinutes', defaultMessage: 'Every 15 minutes'},
  everyHour: {id: 'notification_settings.email.everyHour', defaultMessage: 'Every hour'},
  immediately: {id: 'notification_settings.email.immediately', defaultMessage: 'Immediately'},
  never: {id: 'notification_settings.email.never', defaultMessage: 'Never'},
});

const INTERVAL_TEXTS = new Map<number, MessageDescriptor>([
  [INTERVAL_FIFTEEN_MINUTES, messages.fifteenMinutes],
  [INTERVAL_HOUR, messages.everyHour],
  [INTERVAL_IMMEDIATE, messages.immediately],
  [INTERVAL_NEVER, messages.never],
]);

/** The user's notification settings, or those that hold for somebody who has none. */
export function getNotificationProps(user?: UserModel): UserNotifyProps {
  return (
    user?.notifyProps ?? {
      channel: 'true',
      comments: 'any',
      desktop: 'all',
      desktop_sound: 'true',
      email: 'true',
      first_name: String(Boolean(user?.firstName)),
      mark_unread: 'all',
      mention_keys: user?.username ? `${user.username},@${user.username}` : '',
      highlight_keys: '',
      push: 'mention',
      push_status: 'online',
      push_threads: 'all',
      email_threads: 'all',
      calls_desktop_sound: 'true',
      calls_notification_sound: Calls.Ringtone.Calm,
      calls_mobile_sound: '',
      calls_mobile_notification_sound: '',
    }
  );
}

/** The interval between e-mails in seconds. The stored one only counts if the server supports it. */
export function getEmailInterval(isEmailEnabled: boolean, isBatchingEnabled: boolean, interval: number): number {
  if (!isEmailEnabled) {
    return INTERVAL_NEVER;
  }
  if (!isBatchingEnabled || interval === INTERVAL_NEVER) {
    return INTERVAL_IMMEDIATE;
  }
  return INTERVAL_TEXTS.has(interval) ? interval : INTERVAL_FIFTEEN_MINUTES;
}

export function getEmailIntervalTexts(interval: number): MessageDescriptor | undefined {
  return INTERVAL_TEXTS.get(interval);
}

/** A user who has chosen nothing for the phone hears calls as on the desktop. */
export function callsRing({calls_mobile_sound, calls_desktop_sound}: Partial<UserNotifyProps>): boolean {
  return (calls_mobile_sound || calls_desktop_sound) === 'true';
}

/** The ringtone of the user's calls: the phone's own goes before that of the desktop. */
export function getRingtone({calls_mobile_notification_sound, calls_notification_sound}: UserNotifyProps): string {
  return calls_mobile_notification_sound || calls_notification_sound || Calls.RINGTONE_DEFAULT;
}

/** The name by which the platform's `ringtones` know the sound. */
export function ringtoneSound(ringtone: string): string {
  return `calls_${ringtone.toLowerCase()}`;
}
