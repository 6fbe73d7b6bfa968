import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {switchToChannelById} from '@/actions/remote/channel_switch';
import {FormattedText} from '@/components/formatted_text';
import {OnServer} from '@/components/providers/on_server';
import {ProfilePicture} from '@/components/user/profile_picture';
import {useOtherMembers} from '@/components/user/use_other_members';
import {ChannelType} from '@/constants/call';
import {ALERT} from '@/constants/live_region';
import {CALL_NOTIFICATION_BAR_HEIGHT} from '@/constants/view';
import {openHomeOf} from '@/managers/session/switching';
import {tellingFailure} from '@/managers/snack_bar';
import {blendColors, changeOpacity, readableWith} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {displayUsername} from '@/utils/user';

import {dismissIncomingCall} from '../incoming_calls';
import type {IncomingCall} from '../state';
import {Bar} from './bar';
import {useNameAmongServers} from './use_name_among_servers';

type Props = {incomingCall: IncomingCall};

/** Somebody is calling, on whichever server. A press opens the conversation, from where the user can join. */
export function CallNotification({incomingCall}: Props) {
  return (
    <OnServer serverUrl={incomingCall.serverUrl}>
      <View {...ALERT}>
        <Notification incomingCall={incomingCall} />
      </View>
    </OnServer>
  );
}

function Notification({incomingCall}: Props) {
  const {serverUrl, callID, callerModel, channelID, type} = incomingCall;
  const {locale} = useIntl();
  const theme = useTheme();
  const others = useOtherMembers(channelID);
  const serverName = useNameAmongServers(serverUrl);
  const [open] = useOneAtATime(() => openConversation(incomingCall));

  const color = theme.buttonColor;
  const green = blendColors(theme.onlineIndicator, '#000000', 0.32);
  const name = displayUsername(callerModel, locale);
  const textStyle = [typography('Body', 100), {color}];
  return (
    <Bar
      height={CALL_NOTIFICATION_BAR_HEIGHT + (serverName ? 8 : 0)}
      backgroundColor={readableWith(color, green)}
      color={color}
      icon={<ProfilePicture author={callerModel} size={24} showStatus={false} />}
      onPress={open}
      onDismiss={() => startDetached(dismissIncomingCall(serverUrl, callID, channelID), 'Turning a call down')}
      testID={`calls.notification.${channelID}`}
    >
      <View style={{flex: 1}}>
        {type === ChannelType.DM ? (
          <FormattedText
            id='mobile.calls_incoming_dm'
            defaultMessage='<b>{name}</b> is inviting you to a call'
            values={{b: bold, name}}
            numberOfLines={1}
            style={textStyle}
          />
        ) : (
          <FormattedText
            id='mobile.calls_incoming_gm'
            defaultMessage='<b>{name}</b> is inviting you to a call with  <b>{num, plural, one {# other} other {# others}}</b>'
            values={{b: bold, name, num: others.length || 1}}
            numberOfLines={1}
            style={textStyle}
          />
        )}
        {Boolean(serverName) && (
          <Text numberOfLines={1} style={[typography('Heading', 25), {color: changeOpacity(color, 0.72)}]}>
            {serverName.toUpperCase()}
          </Text>
        )}
      </View>
    </Bar>
  );
}

function bold(words: ReactNode[]) {
  return <Text style={typography('Body', 100, 'SemiBold')}>{words}</Text>;
}

async function openConversation({serverUrl, channelID}: IncomingCall) {
  await openHomeOf(serverUrl);
  await tellingFailure(switchToChannelById(serverUrl, channelID));
}
