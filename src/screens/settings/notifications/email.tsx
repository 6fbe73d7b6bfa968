import {defineMessages, useIntl} from 'react-intl';

import {saveNotifyProps} from '@/actions/remote/notify_props';
import {saveOwnPreference} from '@/actions/remote/preference';
import {OptionItem} from '@/components/option_item';
import {SettingBlock} from '@/components/settings/block';
import {SettingChoices} from '@/components/settings/choices';
import {SettingContainer} from '@/components/settings/container';
import {Preferences} from '@/constants/preference';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer, useServerUrl} from '@/database/server_context';
import {getEmailIntervalTexts, getNotificationProps} from '@/utils/notify_props';
import {select} from '@/utils/select';

import {useSavedChoice} from '../use_saved_choice';
import {observeEmailInterval} from './stored';

const {CATEGORIES, EMAIL_INTERVAL, INTERVAL_FIFTEEN_MINUTES, INTERVAL_HOUR, INTERVAL_IMMEDIATE, INTERVAL_NEVER} =
  Preferences;

const messages = defineMessages({
  send: {id: 'notification_settings.email.send', defaultMessage: 'Send email notifications'},
  when: {
    id: 'notification_settings.email.emailInfo',
    defaultMessage:
      'Email notifications are sent for mentions and direct messages when you are offline or away for more than 5 minutes.',
  },
  disabled: {
    id: 'notification_settings.email.emailHelp2',
    defaultMessage:
      'Email has been disabled by your System Administrator. No notification emails will be sent until it is enabled.',
  },
  threads: {id: 'notification_settings.email.crt.send', defaultMessage: 'Thread reply notifications'},
  threadsHelp: {
    id: 'notification_settings.email.crt.emailInfo',
    defaultMessage: "When enabled, any reply to a thread you're following will send an email notification",
  },
  following: {
    id: 'user.settings.notifications.email_threads.description',
    defaultMessage: "Notify me about all replies to threads I'm following",
  },
});

type EmailChoice = {interval: number; threads?: string};

export function NotificationEmail() {
  const {database} = useServer();
  const facts = useObservedAll(
    () => ({
      interval: observeEmailInterval(database),
      threads: select(observeCurrentUser(database), (user) => getNotificationProps(user).email_threads),
      sendsEmail: observeConfigBooleanValue(database, 'SendEmailNotifications'),
      batchesEmail: observeConfigBooleanValue(database, 'EnableEmailBatching'),
      isCRTEnabled: observeIsCRTEnabled(database),
    }),
    [database],
  );
  return facts ? <EmailForm {...facts} /> : null;
}

type Props = EmailChoice & {sendsEmail: boolean; batchesEmail: boolean; isCRTEnabled: boolean};

function EmailForm({sendsEmail, batchesEmail, isCRTEnabled, ...stored}: Props) {
  const {formatMessage} = useIntl();
  const serverUrl = useServerUrl();
  const [choice, change] = useSavedChoice(Screens.SETTINGS_NOTIFICATION_EMAIL, stored, (changed) =>
    save(serverUrl, changed),
  );
  return (
    <SettingContainer testID='email_notification_settings'>
      <SettingBlock headerText={messages.send} footerText={sendsEmail ? messages.when : messages.disabled}>
        {sendsEmail && (
          <SettingChoices
            choices={offeredIntervals(batchesEmail)}
            chosen={choice.interval}
            onChoose={(interval) => change({interval})}
          />
        )}
      </SettingBlock>
      {isCRTEnabled && choice.interval !== INTERVAL_NEVER && (
        <SettingBlock headerText={messages.threads} footerText={messages.threadsHelp}>
          <OptionItem
            type='toggle'
            label={formatMessage(messages.following)}
            selected={choice.threads === 'all'}
            action={(isOn) => change({threads: isOn ? 'all' : 'mention'})}
          />
        </SettingBlock>
      )}
    </SettingContainer>
  );
}

function offeredIntervals(batchesEmail: boolean) {
  const batched = batchesEmail ? [INTERVAL_FIFTEEN_MINUTES, INTERVAL_HOUR] : [];
  return [INTERVAL_IMMEDIATE, ...batched, INTERVAL_NEVER].flatMap((value) => {
    const label = getEmailIntervalTexts(value);
    return label ? [{value, label}] : [];
  });
}

async function save(serverUrl: string, {interval, threads}: Partial<EmailChoice>) {
  const hasInterval = interval !== undefined;
  const results = await Promise.all([
    saveNotifyProps(serverUrl, {
      ...(hasInterval && {email: String(interval !== INTERVAL_NEVER)}),
      ...(threads && {email_threads: threads}),
    }),
    hasInterval
      ? saveOwnPreference(serverUrl, {
          category: CATEGORIES.NOTIFICATIONS,
          name: EMAIL_INTERVAL,
          value: String(interval),
        })
      : {},
  ]);
  return results.find((result) => 'error' in result) ?? {};
}
