import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {OptionItem} from '@/components/option_item';
import {SettingBlock} from '@/components/settings/block';
import {SettingContainer} from '@/components/settings/container';
import {Ringtone} from '@/constants/call';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {UserModel} from '@/database/models/user';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {isInCall} from '@/managers/websocket/slots';
import {ringtones} from '@/platform/media';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {callsRing, getRingtone, ringtoneSound} from '@/utils/notify_props';

import {useSavedNotifyProps} from './stored';

const messages = defineMessages({
  enable: {
    id: 'notification_settings.calls.enable_sound',
    defaultMessage: 'Notification sound for incoming calls',
  },
  silentMode: {
    id: 'notification_settings.calls.callsInfo',
    defaultMessage: 'Note: silent mode must be off to hear the ringtone preview.',
  },
  dynamic: {id: 'notification_settings.calls.dynamic', defaultMessage: 'Dynamic'},
  calm: {id: 'notification_settings.calls.calm', defaultMessage: 'Calm'},
  urgent: {id: 'notification_settings.calls.urgent', defaultMessage: 'Urgent'},
  cheerful: {id: 'notification_settings.calls.cheerful', defaultMessage: 'Cheerful'},
});

const RINGTONES = [
  {value: Ringtone.Dynamic, label: messages.dynamic},
  {value: Ringtone.Calm, label: messages.calm},
  {value: Ringtone.Urgent, label: messages.urgent},
  {value: Ringtone.Cheerful, label: messages.cheerful},
];

export function NotificationCall() {
  const {database} = useServer();
  const user = useObserved(() => observeCurrentUser(database), [database]);
  return user ? <CallSettings user={user} /> : null;
}

function CallSettings({user}: {user: UserModel}) {
  const {formatMessage} = useIntl();
  const theme = useTheme();
  const [choice, change] = useSavedNotifyProps(Screens.SETTINGS_NOTIFICATION_CALL, user);
  const [rings, ringtone] = [callsRing(choice), getRingtone(choice)];
  const preview = usePreview();

  // Until this page is first opened, the device uses the desktop's settings. Leaving the page stores its own.
  useDidMount(() => change({calls_mobile_sound: String(rings), calls_mobile_notification_sound: ringtone}));

  function press(value: string) {
    change({calls_mobile_notification_sound: value});
    if (preview.heard === value) {
      preview.stop();
    } else {
      preview.play(value);
    }
  }

  return (
    <SettingContainer testID='call_notification_settings'>
      <OptionItem
        type='toggle'
        label={formatMessage(messages.enable)}
        selected={rings}
        action={(isOn) => {
          change({calls_mobile_sound: String(isOn)});
          preview.stop();
        }}
      />
      {rings && (
        <SettingBlock footerText={messages.silentMode}>
          {RINGTONES.map(({value, label}) => (
            <OptionItem
              key={value}
              type='select'
              icon='volume-high'
              iconColor={dimmedColor(theme)}
              label={formatMessage(label)}
              selected={value === ringtone}
              action={() => press(value)}
              testID={`call_notification_settings.${value}`}
            />
          ))}
        </SettingBlock>
      )}
    </SettingContainer>
  );
}

/** Lets a ringtone be heard until it is stopped, or the page is left. */
function usePreview() {
  const [heard, setHeard] = useState<string>();
  useDidMount(() => () => startDetached(ringtones.stop(), 'Ending a ringtone'));
  return {
    heard,
    play(ringtone: string) {
      // The others in the call would hear it, too, and a phone would move the call to its loudspeaker.
      if (isInCall()) {
        return;
      }
      setHeard(ringtone);
      startDetached(ringtones.start(ringtoneSound(ringtone), 0), 'Playing a ringtone');
    },
    stop() {
      setHeard(undefined);
      startDetached(ringtones.stop(), 'Ending a ringtone');
    },
  };
}
