import {defineMessages, useIntl} from 'react-intl';
import {Text} from 'react-native';

import {VimbraIcon} from '@/components/vimbra_icon';
import {MessageBarType} from '@/constants/call';
import {CALL_ERROR_BAR_HEIGHT} from '@/constants/view';
import {links} from '@/platform/links';
import {readableWith} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';

import {openMicrophone} from '../microphone';
import {makeCallsTheme} from '../theme';
import {Bar} from './bar';

const messages = defineMessages({
  Microphone: {
    id: 'mobile.calls_mic_error',
    defaultMessage: 'To participate, open Settings to grant Tavrinelle access to your microphone.',
  },
  MicrophoneOfPage: {
    id: 'mobile.calls_mic_error_browser',
    defaultMessage: 'To participate, allow the microphone beside the address of this page.',
  },
  CallQuality: {
    id: 'mobile.calls_quality_warning',
    defaultMessage: 'Call quality may be degraded due to unstable network conditions.',
  },
});

type Props = {type: keyof typeof MessageBarType; onDismiss: () => void};

/** Tells what is wrong with the call. A press leads to where the user can mend it. */
export function MessageBar({type, onDismiss}: Props) {
  const {formatMessage} = useIntl();
  const theme = makeCallsTheme(useTheme());
  const isError = type === MessageBarType.Microphone;
  const color = isError ? theme.buttonColor : theme.callsBg;
  const mend = () => (isError ? openMicrophone() : links.openAppSettings());
  return (
    <Bar
      height={CALL_ERROR_BAR_HEIGHT}
      backgroundColor={readableWith(color, isError ? theme.dndIndicator : theme.awayIndicator)}
      color={color}
      icon={<VimbraIcon name={isError ? 'microphone-off' : 'alert-outline'} size={20} color={color} />}
      onPress={() => startDetached(mend(), 'Mending a call')}
      onDismiss={onDismiss}
      testID={`calls.message_bar.${type}`}
    >
      <Text numberOfLines={2} style={[typography('Body', 100, 'SemiBold'), {flex: 1, color}]}>
        {formatMessage(isError && !links.hasAppSettings ? messages.MicrophoneOfPage : messages[type])}
      </Text>
    </Bar>
  );
}
