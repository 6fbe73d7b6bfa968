import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {sendTestNotification} from '@/actions/remote/notification';
import {SectionNotice} from '@/components/states/section_notice';
import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

const RESULT_SHOWN_MS = 3000;

const messages = defineMessages({
  title: {id: 'user_settings.notifications.test_notification.title', defaultMessage: 'Troubleshooting notifications'},
  text: {
    id: 'user_settings.notifications.test_notification.body',
    defaultMessage:
      'Not receiving notifications? Start by sending a test notification to all your devices to check if they’re working as expected. If issues persist, explore ways to solve them with troubleshooting steps.',
  },
  idle: {
    id: 'user_settings.notifications.test_notification.send_button.send',
    defaultMessage: 'Send a test notification',
  },
  sending: {
    id: 'user_settings.notifications.test_notification.send_button.sending',
    defaultMessage: 'Sending a test notification',
  },
  sent: {
    id: 'user_settings.notifications.test_notification.send_button.sent',
    defaultMessage: 'Test notification sent',
  },
  error: {
    id: 'user_settings.notifications.test_notification.send_button.error',
    defaultMessage: 'Error sending test notification',
  },
});

const ICONS = {idle: undefined, sending: undefined, sent: 'check', error: 'alert-outline'} as const;

export function SendTestNotificationNotice() {
  const {formatMessage} = useIntl();
  const serverUrl = useServerUrl();
  const timer = useLatestTimer();
  const [state, setState] = useState<keyof typeof ICONS>('idle');

  const send = usePreventDoubleTap(async () => {
    if (state !== 'idle') {
      return;
    }
    setState('sending');
    setState('error' in (await sendTestNotification(serverUrl)) ? 'error' : 'sent');
    timer.start(RESULT_SHOWN_MS, () => setState('idle'));
  });

  return (
    <View style={styles.foot}>
      <SectionNotice
        type='hint'
        title={formatMessage(messages.title)}
        text={formatMessage(messages.text)}
        location={Screens.SETTINGS_NOTIFICATION_PUSH}
        primaryButton={{text: formatMessage(messages[state]), leadingIcon: ICONS[state], onClick: send}}
      />
    </View>
  );
}

const styles = StyleSheet.create({foot: {marginTop: 'auto', paddingVertical: 20}});
