import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {saveNotifyProps} from '@/actions/remote/notify_props';
import {fetchStatusByIds} from '@/actions/remote/status';
import {FloatingTextInput} from '@/components/floating_text_input';
import {OptionItem} from '@/components/option_item';
import {SettingBlock} from '@/components/settings/block';
import {SettingContainer} from '@/components/settings/container';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer, useServerUrl} from '@/database/server_context';
import {getNotificationProps} from '@/utils/notify_props';

import {useSavedChoice} from '../use_saved_choice';
import {repliesAutomatically} from './stored';

const messages = defineMessages({
  enable: {id: 'notification_settings.auto_responder.to.enable', defaultMessage: 'Enable automatic replies'},
  message: {id: 'notification_settings.auto_responder.message', defaultMessage: 'Message'},
  usualMessage: {
    id: 'notification_settings.auto_responder.default_message',
    defaultMessage: 'Hello, I am out of office and unable to respond to messages.',
  },
  explanation: {
    id: 'notification_settings.auto_responder.footer.message',
    defaultMessage:
      'Set a custom message that is automatically sent in response to direct messages, such as an out of office or vacation reply. Enabling this setting changes your status to Out of Office and disables notifications.',
  },
});

export function NotificationAutoResponder() {
  const {database} = useServer();
  const user = useObserved(() => observeCurrentUser(database), [database]);
  return user ? <AutoResponderForm user={user} /> : null;
}

function AutoResponderForm({user}: {user: UserModel}) {
  const {formatMessage} = useIntl();
  const serverUrl = useServerUrl();
  const stored = {
    isOn: repliesAutomatically(user),
    message: getNotificationProps(user).auto_responder_message || formatMessage(messages.usualMessage),
  };
  const [choice, change] = useSavedChoice(
    Screens.SETTINGS_NOTIFICATION_AUTO_RESPONDER,
    stored,
    async (_, {isOn, message}) => {
      const result = await saveNotifyProps(serverUrl, {
        auto_responder_active: String(isOn),
        auto_responder_message: message,
      });
      // The server changes the user's status along with it.
      await fetchStatusByIds(serverUrl, [user.id]);
      return result;
    },
  );
  return (
    <SettingContainer testID='auto_responder_notification_settings'>
      <SettingBlock footerText={messages.explanation}>
        <OptionItem
          type='toggle'
          label={formatMessage(messages.enable)}
          selected={choice.isOn}
          action={(isOn) => change({isOn})}
        />
        {choice.isOn && (
          <View style={styles.message}>
            <FloatingTextInput
              label={formatMessage(messages.message)}
              multiline
              multilineInputHeight={154}
              value={choice.message}
              onChangeText={(message) => change({message})}
            />
          </View>
        )}
      </SettingBlock>
    </SettingContainer>
  );
}

const styles = StyleSheet.create({message: {marginTop: 12}});
