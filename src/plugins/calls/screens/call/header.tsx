import {type MessageDescriptor, useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {Loading} from '@/components/states/loading';
import {VimbraIcon} from '@/components/vimbra_icon';
import {aroundText} from '@/constants/view';
import {navigateBack} from '@/managers/navigation/navigate';
import {useAnnouncement} from '@/platform/announcer';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {formForReader} from '@/utils/intl';
import {displayUsername, markAsOwnName} from '@/utils/user';

import {CallDuration} from '../../call_duration';
import type {CurrentCallView} from '../../current_call_view';
import {getHandsRaised} from '../../sessions';
import {recordingOf} from './recording';

const RAISED_HAND: MessageDescriptor = {
  id: 'mobile.calls_raised_hand',
  defaultMessage: '<bold>{name} {num, plural, =0 {} other {+# more }}</bold>raised a hand',
};

/** Recording and time on the left, the channel or raised hands in the middle, and the closing button on the right. */
export function CallHeader(view: CurrentCallView) {
  const {call, sessions} = view;
  const theme = useTheme();
  const styles = getStyles(theme);
  const {formatMessage} = useIntl();
  const recording = recordingOf(call);
  const raisedHands = getHandsRaised(sessions);
  const hasHands = raisedHands.length > 0;
  // The names of raised hands need all the room. The channel's name is centred between two equal sides.
  const side = !hasHands && [styles.side, recording && styles.wideSide];
  const collapseStyle = usePressableOpacityStyle(styles.collapse);
  return (
    <View style={styles.header}>
      <View style={[styles.facts, side]}>
        {recording === 'starts' && (
          <View style={styles.badge}>
            <Loading size={16} color={theme.buttonColor} />
          </View>
        )}
        {recording === 'runs' && (
          <View style={[styles.badge, styles.recording]}>
            <VimbraIcon
              name='record-circle-outline'
              size={16}
              color='#fff'
              accessibilityLabel={formatMessage({id: 'mobile.calls_recorded', defaultMessage: 'This call is recorded'})}
            />
          </View>
        )}
        <CallDuration serverUrl={call.serverUrl} startTime={call.startTime} numberOfLines={1} style={styles.duration} />
      </View>
      {hasHands ? <RaisedHands {...view} raisedHands={raisedHands} /> : <Title {...view} />}
      <View style={[side, styles.right]}>
        <PressArea
          onPress={() => startDetached(navigateBack(), 'Closing the call screen')}
          hitSlop={8}
          style={collapseStyle}
          accessibilityLabel={formatMessage({id: 'mobile.calls_collapse', defaultMessage: 'Close the call screen'})}
          testID='calls.collapse.button'
        >
          <VimbraIcon name='arrow-collapse' size={28} color={changeOpacity(theme.buttonColor, 0.75)} />
        </PressArea>
      </View>
    </View>
  );
}

function Title({channelName, isOwnDirectMessage}: CurrentCallView) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  return (
    <Text role='heading' numberOfLines={1} style={styles.title}>
      {isOwnDirectMessage ? markAsOwnName(intl, channelName) : channelName}
    </Text>
  );
}

function RaisedHands({call, raisedHands}: CurrentCallView & {raisedHands: ReturnType<typeof getHandsRaised>}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const intl = useIntl();
  const [{sessionId, userModel}] = raisedHands;
  const isOwn = sessionId === call.mySessionId;
  const message = formForReader(RAISED_HAND, isOwn, intl);
  const values = {
    name: isOwn
      ? intl.formatMessage({id: 'mobile.calls_you_2', defaultMessage: 'You'})
      : displayUsername(userModel, intl.locale),
    num: raisedHands.length - 1,
  };
  useAnnouncement(intl.formatMessage(message, {...values, bold: (words) => words.join('')}));
  return (
    <View style={styles.middle}>
      <View style={styles.hands}>
        <VimbraIcon name='hand-right' size={16} color={theme.awayIndicator} />
        <Text numberOfLines={1} style={styles.handsText}>
          {intl.formatMessage(message, {
            ...values,
            bold: (words) => (
              <Text key='name' style={styles.handsName}>
                {words}
              </Text>
            ),
          })}
        </Text>
      </View>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  header: {height: 52, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 14},
  facts: {flexDirection: 'row', alignItems: 'center', gap: 8},
  side: {width: aroundText(64)},
  wideSide: {width: 36 + aroundText(64)},
  right: {alignItems: 'flex-end'},
  badge: {
    height: 24,
    minWidth: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 4,
    backgroundColor: changeOpacity(theme.buttonColor, 0.16),
  },
  recording: {backgroundColor: '#D24B4E'},
  duration: {
    ...typography('Heading', 200),
    fontVariant: ['tabular-nums'],
    color: theme.buttonColor,
  },
  collapse: {padding: 4, borderRadius: 8},
  title: {
    ...typography('Body', 200, 'SemiBold'),
    flex: 1,
    textAlign: 'center',
    color: changeOpacity(theme.buttonColor, 0.72),
  },
  middle: {flex: 1, alignItems: 'center', paddingHorizontal: 8},
  hands: {
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 10,
    paddingVertical: 8,
    borderRadius: 18,
    backgroundColor: theme.sidebarText,
  },
  handsText: {...typography('Body', 100), flexShrink: 1, color: theme.sidebarTeamBarBg},
  handsName: typography('Body', 100, 'SemiBold'),
}));
