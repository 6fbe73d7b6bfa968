import {defineMessage, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {FormattedRelativeTime} from '@/components/dates/formatted_relative_time';
import {FormattedText} from '@/components/formatted_text';
import {UserAvatarsStack} from '@/components/user/user_avatars_stack';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {JOIN_CALL_BAR_HEIGHT} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {queryUsersById} from '@/database/queries/user';
import {useServer, useServerUrl} from '@/database/server_context';
import {changeOpacity, readableWith} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';

import {useIsCallFull, useShowsJoinBanner} from '../channel_state';
import {dismissIncomingCall} from '../incoming_calls';
import {joinFromView} from '../join';
import {userIds} from '../sessions';
import {useCallsConfig, useCallsState} from '../state';
import {Bar} from './bar';

const PARTICIPANTS = defineMessage({
  id: 'calls.join_call_avatars.bottom_sheet_title',
  defaultMessage: 'Call participants',
});

const GREEN = '#339970';
const GREY = '#5b606b';

/** Invites to a channel's call, above the messages. Hidden while the user is in the call or has turned it down. */
export function JoinCallBanner({channelId}: {channelId: string}) {
  return (
    useShowsJoinBanner(useServerUrl(), channelId) && (
      <View style={{paddingVertical: 8}}>
        <Banner channelId={channelId} />
      </View>
    )
  );
}

function Banner({channelId}: {channelId: string}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {serverUrl, database} = useServer();
  const {EnableRinging} = useCallsConfig(serverUrl);
  const call = useCallsState(serverUrl).calls[channelId];
  const isFull = useIsCallFull(serverUrl, channelId);
  const ids = userIds(Object.values(call?.sessions ?? {}));
  const users =
    useObserved(() => queryUsersById(database, ids).observe(['lastPictureUpdate']), [database, ids.join()]) ?? [];
  if (!call) {
    return null;
  }
  const color = readableWith(theme.buttonColor, isFull ? GREY : GREEN);
  return (
    <Bar
      height={JOIN_CALL_BAR_HEIGHT}
      backgroundColor={color}
      color={theme.buttonColor}
      icon={<VimbraIcon name='phone-in-talk' size={18} color={theme.buttonColor} />}
      onPress={() => startDetached(joinFromView(serverUrl, {channelId, intl}), 'Joining a call')}
      beside={
        <UserAvatarsStack
          users={users}
          bottomSheetTitle={PARTICIPANTS}
          channelId={channelId}
          location={Screens.CHANNEL}
          style={styles.people}
          avatarStyle={{borderColor: color}}
          overflowContainerStyle={{borderColor: color, backgroundColor: color}}
          overflowItemStyle={styles.rest}
          overflowTextStyle={styles.restText}
        />
      }
      // The server remembers who has turned a call down only where calls ring.
      onDismiss={
        EnableRinging
          ? () => startDetached(dismissIncomingCall(serverUrl, call.id, channelId), 'Turning a call down')
          : undefined
      }
      testID='calls.join_call_banner'
    >
      <View style={styles.texts}>
        <FormattedText id='mobile.calls_join_call' defaultMessage='Join call' numberOfLines={1} style={styles.title} />
        {isFull ? (
          <Text numberOfLines={1} style={[styles.detail, styles.full]}>
            {intl.formatMessage({id: 'mobile.calls_limit_reached', defaultMessage: 'Participant limit reached'})}
          </Text>
        ) : (
          <FormattedRelativeTime value={call.startTime} numberOfLines={1} style={styles.detail} />
        )}
      </View>
    </Bar>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  texts: {flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8},
  title: {...typography('Body', 100, 'SemiBold'), color: theme.buttonColor},
  detail: {...typography('Body', 75), flexShrink: 1, color: theme.buttonColor},
  full: {flex: 1, textAlign: 'right'},
  people: {justifyContent: 'center', marginLeft: 8},
  rest: {backgroundColor: changeOpacity(theme.buttonColor, 0.16)},
  restText: {color: theme.buttonColor},
}));
