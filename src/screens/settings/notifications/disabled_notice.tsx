import {useEffect, useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {SectionNotice} from '@/components/states/section_notice';
import {Screens} from '@/constants/screens';
import {useAppState} from '@/platform/app_state';
import {links} from '@/platform/links';
import {notifications} from '@/platform/notifications';
import {startDetached} from '@/utils/detached';
import {logError} from '@/utils/log';

const messages = defineMessages({
  title: {
    id: 'user_settings.notifications.notifications_disabled_notice.title',
    defaultMessage: 'Notifications are disabled',
  },
  text: {
    id: 'user_settings.notifications.notifications_disabled_notice.body',
    defaultMessage:
      'You will still see mention badges within the app, but you will not receive push notifications on your device.',
  },
  enable: {
    id: 'user_settings.notifications.notifications_disabled_notice.button',
    defaultMessage: 'Enable notifications',
  },
});

/** Hidden where push cannot work at all, as in a browser, because no setting of the system would help there. */
export function NotificationsDisabledNotice() {
  const {formatMessage} = useIntl();
  if (useIsRegistered() || !notifications.receivesPush) {
    return null;
  }
  return (
    <View style={styles.notice}>
      <SectionNotice
        type='danger'
        title={formatMessage(messages.title)}
        text={formatMessage(messages.text)}
        location={Screens.SETTINGS_NOTIFICATION_PUSH}
        primaryButton={{
          text: formatMessage(messages.enable),
          onClick: () => startDetached(links.openAppSettings('notifications'), 'openAppSettings'),
        }}
      />
    </View>
  );
}

/** Asked again at each return to the app, since the user may come from the system's settings. */
function useIsRegistered(): boolean {
  const isActive = useAppState() === 'active';
  const [isRegistered, setIsRegistered] = useState(true);
  useEffect(() => {
    let isCurrent = true;
    if (isActive) {
      notifications.isRegistered().then(
        (answer) => isCurrent && setIsRegistered(answer),
        (error: unknown) => logError('Error checking notification registration status:', error),
      );
    }
    return () => {
      isCurrent = false;
    };
  }, [isActive]);
  return isRegistered;
}

const styles = StyleSheet.create({notice: {marginVertical: 12}});
