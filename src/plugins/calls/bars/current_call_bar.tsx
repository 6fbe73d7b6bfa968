import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';

import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {VimbraIcon} from '@/components/vimbra_icon';
import {MessageBarType} from '@/constants/call';
import {Screens} from '@/constants/screens';
import {CURRENT_CALL_BAR_HEIGHT} from '@/constants/view';
import {dismissAllRoutesAndPopToScreen, navigateToScreen} from '@/managers/navigation/navigate';
import {afterSheet} from '@/managers/navigation/sheet';
import {NavigationStore} from '@/managers/navigation/store';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {displayUsername} from '@/utils/user';

import {CallAvatar} from '../call_avatar';
import {CallDuration} from '../call_duration';
import {setCallQualityAlertDismissed, setMicPermissionsErrorDismissed} from '../current_call';
import {type CurrentCallView, useCurrentCallView} from '../current_call_view';
import {muteMyself, unmuteMyself} from '../in_call';
import {leaveCallConfirmation} from '../leave';
import {usePermissionsChecker} from '../microphone';
import {makeCallsTheme} from '../theme';
import {UnavailableIconWrapper} from '../unavailable_icon';
import {Bar} from './bar';
import {MessageBar} from './message_bar';
import {useNameAmongServers} from './use_name_among_servers';

const AVATAR_SIZE = 40;

/** The call that the user is in, on whichever server, and the way back to its screen. */
export function CurrentCallBar() {
  const theme = useTheme();
  const view = useCurrentCallView();
  const hasMicrophone = usePermissionsChecker();
  if (!view) {
    return null;
  }
  const {call} = view;
  return (
    <>
      <Bar
        height={CURRENT_CALL_BAR_HEIGHT}
        backgroundColor={makeCallsTheme(theme).callsBg}
        color={theme.buttonColor}
        icon={<Speaker {...view} />}
        onPress={openCallScreen}
        beside={<Controls {...view} hasMicrophone={hasMicrophone} />}
        testID='calls.current_call_bar'
      >
        <Texts {...view} />
      </Bar>
      {!hasMicrophone && !call.micPermissionsErrorDismissed && (
        <MessageBar type={MessageBarType.Microphone} onDismiss={setMicPermissionsErrorDismissed} />
      )}
      {call.callQualityAlert && (
        <MessageBar type={MessageBarType.CallQuality} onDismiss={setCallQualityAlertDismissed} />
      )}
    </>
  );
}

/** The call's screen may lie beneath the call's thread, and a menu may be open while the call begins. */
function openCallScreen() {
  return NavigationStore.isScreenInStack(Screens.CALL)
    ? dismissAllRoutesAndPopToScreen(Screens.CALL)
    : afterSheet(() => navigateToScreen(Screens.CALL));
}

const speakerOf = ({call}: CurrentCallView): string | undefined => Object.keys(call.voiceOn)[0];

function Speaker(view: CurrentCallView) {
  const theme = useTheme();
  const speaker = speakerOf(view);
  return speaker ? (
    <CallAvatar
      userModel={view.sessions[speaker]?.userModel}
      serverUrl={view.call.serverUrl}
      size={AVATAR_SIZE}
      speaking
    />
  ) : (
    <View style={getStyles(theme).nobody}>
      <VimbraIcon name='account-outline' size={24} color={changeOpacity(theme.buttonColor, 0.72)} />
    </View>
  );
}

function Texts(view: CurrentCallView) {
  const {formatMessage, locale} = useIntl();
  const styles = getStyles(useTheme());
  const {call, sessions, channelName} = view;
  const speaker = speakerOf(view);
  const serverName = useNameAmongServers(call.serverUrl);
  return (
    <View style={styles.texts}>
      {!call.connected ? (
        <Text style={styles.title}>{formatMessage({id: 'mobile.calls_joining', defaultMessage: 'Joining...'})}</Text>
      ) : speaker ? (
        <Text numberOfLines={1} ellipsizeMode='middle' style={styles.title}>
          {displayUsername(sessions[speaker]?.userModel, locale)}{' '}
          <Text style={styles.talking}>
            {formatMessage({id: 'mobile.calls_name_is_talking_postfix', defaultMessage: 'is talking...'})}
          </Text>
        </Text>
      ) : (
        <Text numberOfLines={1} style={styles.title}>
          {formatMessage({id: 'mobile.calls_noone_talking', defaultMessage: 'No one is talking'})}
        </Text>
      )}
      <View style={styles.place}>
        <Text
          numberOfLines={1}
          ellipsizeMode='middle'
          style={[styles.detail, {flexShrink: 1}]}
        >{`~${channelName}${serverName && `  •  ${serverName}`}`}</Text>
        {call.connected && (
          <>
            <Text style={styles.detail}>{'  •  '}</Text>
            <CallDuration serverUrl={call.serverUrl} startTime={call.startTime} style={styles.detail} />
          </>
        )}
      </View>
    </View>
  );
}

function Controls({call, hasMicrophone}: CurrentCallView & {hasMicrophone: boolean}) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const {isMuted} = call;
  const microphoneStyle = usePressableOpacityStyle([styles.button, isMuted ? styles.muted : styles.speaking]);
  const leaveStyle = usePressableOpacityStyle([styles.button, styles.leave]);
  const toggle = () => (isMuted ? startDetached(unmuteMyself(), 'Speaking in a call') : muteMyself());
  const leave = usePreventDoubleTap(() => leaveCallConfirmation(intl));
  return (
    <View style={styles.controls}>
      {call.connected && (
        <>
          <PressArea
            onPress={toggle}
            disabled={!hasMicrophone}
            style={microphoneStyle}
            accessibilityLabel={
              isMuted
                ? intl.formatMessage({id: 'mobile.calls_unmute', defaultMessage: 'Unmute'})
                : intl.formatMessage({id: 'mobile.calls_mute', defaultMessage: 'Mute'})
            }
            testID='calls.current_call_bar.mute'
          >
            <UnavailableIconWrapper
              name={isMuted ? 'microphone-off' : 'microphone'}
              size={24}
              style={styles.icon}
              unavailable={!hasMicrophone}
            />
          </PressArea>
          <View style={styles.line} />
        </>
      )}
      <PressArea
        onPress={leave}
        style={leaveStyle}
        accessibilityLabel={intl.formatMessage({id: 'mobile.calls_leave_call', defaultMessage: 'Leave call'})}
        testID='calls.current_call_bar.leave'
      >
        <VimbraIcon name='phone-hangup' size={24} style={styles.icon} />
      </PressArea>
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  nobody: {
    width: AVATAR_SIZE,
    height: AVATAR_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    marginHorizontal: 6,
    borderRadius: AVATAR_SIZE / 2,
    borderWidth: 2,
    borderColor: changeOpacity(theme.buttonColor, 0.16),
  },
  texts: {flex: 1, gap: 1},
  title: {...typography('Body', 100, 'SemiBold'), color: theme.buttonColor},
  talking: typography('Body', 100),
  place: {flexDirection: 'row'},
  detail: {...typography('Body', 75), flexShrink: 0, color: changeOpacity(theme.buttonColor, 0.72)},
  controls: {flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 6},
  button: {width: 40, height: 40, alignItems: 'center', justifyContent: 'center', borderRadius: 20},
  speaking: {backgroundColor: theme.onlineIndicator},
  muted: {backgroundColor: changeOpacity(theme.buttonColor, 0.12)},
  leave: {backgroundColor: theme.dndIndicator},
  icon: {color: theme.buttonColor},
  line: {width: 1, height: 42, backgroundColor: changeOpacity(theme.buttonColor, 0.16)},
}));
