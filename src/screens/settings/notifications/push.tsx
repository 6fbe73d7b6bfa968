import {defineMessages, useIntl} from 'react-intl';

import {OptionItem} from '@/components/option_item';
import {SettingBlock, SettingNote} from '@/components/settings/block';
import {SettingChoices} from '@/components/settings/choices';
import {SettingContainer} from '@/components/settings/container';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';

import {useSavedNotifyProps} from './stored';

const messages = defineMessages({
  about: {id: 'notification_settings.send_notification.about', defaultMessage: 'Notify me about...'},
  all: {id: 'notification_settings.pushNotification.all_new_messages', defaultMessage: 'All new messages'},
  mention: {
    id: 'notification_settings.pushNotification.mentions_only',
    defaultMessage: 'Only for mentions, direct messages and group messages (default)',
  },
  none: {id: 'notification_settings.pushNotification.nothing', defaultMessage: 'Nothing'},
  disabled: {
    id: 'notification_settings.pushNotification.disabled_long',
    defaultMessage: 'Push notifications for mobile devices have been disabled by your System Administrator.',
  },
  threads: {id: 'notification_settings.push_threads.replies', defaultMessage: 'Thread replies'},
  following: {
    id: 'notification_settings.push_threads.following',
    defaultMessage: "Notify me about replies to threads I'm following in this channel",
  },
  trigger: {id: 'notification_settings.mobile.trigger_push', defaultMessage: 'Trigger push notifications when...'},
  online: {id: 'notification_settings.mobile.online', defaultMessage: 'Online, away or offline'},
  away: {id: 'notification_settings.mobile.away', defaultMessage: 'Away or offline'},
  offline: {id: 'notification_settings.mobile.offline', defaultMessage: 'Offline'},
});

const LEVELS = (['all', 'mention', 'none'] as const).map((value) => ({value, label: messages[value]}));
const STATUSES = (['online', 'away', 'offline'] as const).map((value) => ({value, label: messages[value]}));

export function NotificationPush() {
  const {database} = useServer();
  const facts = useObservedAll(
    () => ({
      user: observeCurrentUser(database),
      isCRTEnabled: observeIsCRTEnabled(database),
      sendsPush: observeConfigBooleanValue(database, 'SendPushNotifications'),
    }),
    [database],
  );
  return facts?.user ? <PushForm {...facts} user={facts.user} /> : null;
}

function PushForm({user, isCRTEnabled, sendsPush}: {user: UserModel; isCRTEnabled: boolean; sendsPush: boolean}) {
  const {formatMessage} = useIntl();
  const [choice, change] = useSavedNotifyProps(Screens.SETTINGS_NOTIFICATION_PUSH, user);
  return (
    <SettingContainer testID='push_notification_settings'>
      <SettingBlock headerText={messages.about}>
        {sendsPush ? (
          <SettingChoices choices={LEVELS} chosen={choice.push} onChoose={(push) => change({push})} />
        ) : (
          <SettingNote text={messages.disabled} />
        )}
      </SettingBlock>
      {isCRTEnabled && choice.push === 'mention' && (
        <SettingBlock headerText={messages.threads}>
          <OptionItem
            type='toggle'
            label={formatMessage(messages.following)}
            selected={(choice.push_threads || 'all') === 'all'}
            action={(isOn) => change({push_threads: isOn ? 'all' : 'mention'})}
          />
        </SettingBlock>
      )}
      {sendsPush && choice.push !== 'none' && (
        <SettingBlock headerText={messages.trigger}>
          <SettingChoices
            choices={STATUSES}
            chosen={choice.push_status}
            onChoose={(status) => change({push_status: status})}
          />
        </SettingBlock>
      )}
    </SettingContainer>
  );
}
