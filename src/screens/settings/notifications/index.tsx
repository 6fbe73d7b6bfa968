import {defineMessages, useIntl} from 'react-intl';

import {SettingContainer} from '@/components/settings/container';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observeConfigBooleanValue, observeConfigValue} from '@/database/queries/config';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {navigateToSettingsScreen} from '@/managers/navigation/navigate';
import {observeCallsConfig} from '@/plugins/calls/state';
import {callsRing, getEmailIntervalTexts, getNotificationProps} from '@/utils/notify_props';
import {select} from '@/utils/select';
import {isMinimumServerVersion} from '@/utils/server_version';

import {SettingItem} from '../setting_item';
import {useBeingSaved} from '../use_saved_choice';
import {NotificationsDisabledNotice} from './disabled_notice';
import {observeEmailInterval, repliesAutomatically} from './stored';
import {SendTestNotificationNotice} from './test_notice';

const messages = defineMessages({
  mentions: {id: 'notification_settings.mentions', defaultMessage: 'Mentions'},
  mentionsAndReplies: {id: 'notification_settings.mentions_replies', defaultMessage: 'Mentions and Replies'},
  push: {id: 'notification_settings.mobile', defaultMessage: 'Push Notifications'},
  calls: {id: 'notification_settings.calls', defaultMessage: 'Call Notifications'},
  email: {id: 'notification_settings.email', defaultMessage: 'Email Notifications'},
  replies: {id: 'notification_settings.ooo_auto_responder', defaultMessage: 'Automatic replies'},
  on: {id: 'notification_settings.calls_on', defaultMessage: 'On'},
  off: {id: 'notification_settings.calls_off', defaultMessage: 'Off'},
});

export function Notifications() {
  const {formatMessage} = useIntl();
  const {serverUrl, database} = useServer();
  const facts = useObservedAll(
    () => ({
      isCRTEnabled: observeIsCRTEnabled(database),
      serverRings: select(observeCallsConfig(serverUrl), ({EnableRinging}) => Boolean(EnableRinging)),
      account: select(observeCurrentUser(database), getNotificationProps),
      emailInterval: observeEmailInterval(database),
      allowsReplies: observeConfigBooleanValue(database, 'ExperimentalEnableAutomaticReplies'),
      isReplying: select(observeCurrentUser(database), repliesAutomatically),
      canTest: select(observeConfigValue(database, 'Version'), (version) => isMinimumServerVersion(version, 10, 3)),
    }),
    [serverUrl, database],
  );
  const calls = useBeingSaved(Screens.SETTINGS_NOTIFICATION_CALL, {...facts?.account});
  const email = useBeingSaved(Screens.SETTINGS_NOTIFICATION_EMAIL, {interval: facts?.emailInterval});
  const replies = useBeingSaved(Screens.SETTINGS_NOTIFICATION_AUTO_RESPONDER, {isOn: facts?.isReplying});
  if (!facts) {
    return null;
  }

  const emailText = email.interval === undefined ? undefined : getEmailIntervalTexts(email.interval);
  const mentions = formatMessage(facts.isCRTEnabled ? messages.mentions : messages.mentionsAndReplies);
  return (
    <SettingContainer testID='notification_settings'>
      <NotificationsDisabledNotice />
      <SettingItem
        open={() => navigateToSettingsScreen(Screens.SETTINGS_NOTIFICATION_MENTION, {title: mentions})}
        icon='at'
        label={mentions}
      />
      <SettingItem screen={Screens.SETTINGS_NOTIFICATION_PUSH} icon='cellphone' label={formatMessage(messages.push)} />
      {facts.serverRings && (
        <SettingItem
          screen={Screens.SETTINGS_NOTIFICATION_CALL}
          icon='phone-in-talk'
          label={formatMessage(messages.calls)}
          info={formatMessage(callsRing(calls) ? messages.on : messages.off)}
        />
      )}
      <SettingItem
        screen={Screens.SETTINGS_NOTIFICATION_EMAIL}
        icon='email-outline'
        label={formatMessage(messages.email)}
        info={emailText && formatMessage(emailText)}
      />
      {facts.allowsReplies && (
        <SettingItem
          screen={Screens.SETTINGS_NOTIFICATION_AUTO_RESPONDER}
          icon='reply-outline'
          label={formatMessage(messages.replies)}
          info={formatMessage(replies.isOn ? messages.on : messages.off)}
        />
      )}
      {facts.canTest && <SendTestNotificationNotice />}
    </SettingContainer>
  );
}
