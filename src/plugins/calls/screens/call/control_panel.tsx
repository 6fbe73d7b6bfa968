import {useState} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {openMenuSheet} from '@/components/bottom_sheet/menu_sheet';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import type {IconName} from '@/components/vimbra_icon';
import {Screens} from '@/constants/screens';
import {THEMES} from '@/constants/themes';
import {aroundText} from '@/constants/view';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {afterSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {switchToCallThread} from '../../call_thread';
import type {CurrentCallView} from '../../current_call_view';
import {startCallRecording, stopCallRecording, stopRecordingConfirmationAlert} from '../../host';
import {muteMyself, unmuteMyself} from '../../in_call';
import {leaveCallConfirmation} from '../../leave';
import {type CurrentCall, useCallsConfig} from '../../state';
import {makeCallsTheme} from '../../theme';
import {UnavailableIconWrapper} from '../../unavailable_icon';
import {describeAudioDevice, openAudioDevices} from './audio_devices';
import {ReactionBar} from './reactions';
import {recordingOf} from './recording';

/** Larger letters on the bar would take the room of the people in the call. */
const MUTE_SCALE = 1.5;

type Props = CurrentCallView & {
  isLandscape: boolean;
  isMicrophoneGranted: boolean;
  hasCaptions: boolean;
  toggleCaptions: () => void;
};

/** The buttons of a call. In portrait, those without room are in the menu behind "More". */
export function ControlPanel({call, isLandscape, isMicrophoneGranted, hasCaptions, toggleCaptions}: Props) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const intl = useIntl();
  const {formatMessage} = intl;
  const {bottom} = useSafeAreaInsets();
  const [hasReactionBar, setHasReactionBar] = useState(false);
  const extras = useExtras(call, hasCaptions, toggleCaptions);
  const {isMuted} = call;
  const route = call.audioDeviceInfo;
  const sound = describeAudioDevice(route.selectedAudioDevice ?? 'Speakerphone', intl);
  const microphone = {
    icon: isMuted ? 'microphone-off' : 'microphone',
    text: isMuted
      ? formatMessage({id: 'mobile.calls_unmute', defaultMessage: 'Unmute'})
      : formatMessage({id: 'mobile.calls_mute', defaultMessage: 'Mute'}),
    isUnavailable: !isMicrophoneGranted,
    onPress: isMuted ? () => startDetached(unmuteMyself(), 'Speaking in a call') : muteMyself,
    testID: 'mute-unmute',
  } as const;
  const more = formatMessage({id: 'mobile.calls_more', defaultMessage: 'More'});

  return (
    <View style={[styles.panel, !isLandscape && styles.portraitPanel, {paddingBottom: bottom + 8}]}>
      {hasReactionBar && (
        <ReactionBar isHandRaised={call.sessions[call.mySessionId].raisedHand > 0} isLandscape={isLandscape} />
      )}
      {!isLandscape && <MuteBar {...microphone} isTalking={!isMuted} />}
      <View style={[styles.circles, isLandscape && styles.landscapeCircles]}>
        <LeaveButton isSmall={isLandscape} />
        <CircleButton
          {...sound}
          isOn={route.selectedAudioDevice === 'Speakerphone'}
          onPress={() => openAudioDevices(route, intl, theme.buttonBg)}
          isSmall={isLandscape}
          testID='call.audio_device'
        />
        <CircleButton
          icon='emoticon-happy-outline'
          text={formatMessage({id: 'mobile.calls_react', defaultMessage: 'React'})}
          isOn={hasReactionBar}
          onPress={() => setHasReactionBar(!hasReactionBar)}
          isSmall={isLandscape}
          testID='call.react'
        />
        <CircleButton
          icon='account-multiple-outline'
          text={formatMessage({id: 'mobile.calls_people', defaultMessage: 'People'})}
          onPress={() => navigateToScreen(Screens.CALL_PARTICIPANTS)}
          isSmall={isLandscape}
          testID='call.people'
        />
        {isLandscape && (
          <CircleButton {...microphone} isSwitch color={isMuted ? undefined : theme.onlineIndicator} isSmall />
        )}
        {isLandscape || extras.length === 1 ? (
          // "Record" and "Stop Recording" share a place, where one guard must hear both halves of a double press.
          extras.map((extra, index) => <CircleButton key={index} {...extra} isSmall={isLandscape} />)
        ) : (
          <CircleButton
            icon='dots-horizontal'
            text={more}
            onPress={() =>
              openMenuSheet({
                testID: 'call.more',
                rows: extras.map(({icon, text, rowText = text, destructive, onPress, testID}) => ({
                  leftIcon: icon,
                  text: rowText,
                  destructive,
                  onPress,
                  testID,
                })),
              })
            }
            testID='call.more'
          />
        )}
      </View>
    </View>
  );
}

/** Also shown while the call is still being joined. */
export function LeaveButton({isSmall}: {isSmall?: boolean}) {
  const intl = useIntl();
  return (
    <CircleButton
      icon='phone-hangup'
      text={intl.formatMessage({id: 'mobile.calls_leave', defaultMessage: 'Leave'})}
      destructive
      onPress={() => leaveCallConfirmation(intl)}
      isSmall={isSmall}
      testID='leave'
    />
  );
}

type ButtonProps = {
  icon: IconName;
  text: string;
  /** A longer text for the row in the menu. */
  rowText?: string;
  onPress: () => unknown;
  /** The colour of the round button. */
  color?: string;
  destructive?: boolean;
  isOn?: boolean;
  /** Takes each press: whoever unmutes by mistake presses again at once. */
  isSwitch?: boolean;
  isUnavailable?: boolean;
  isSmall?: boolean;
  testID?: string;
};

/** Further buttons: recording for the host, the thread for everybody, and captions while there are any. */
function useExtras(call: CurrentCall, hasCaptions: boolean, toggleCaptions: () => void) {
  const intl = useIntl();
  const {formatMessage} = intl;
  const {EnableRecordings} = useCallsConfig(call.serverUrl);
  const extras: ButtonProps[] = [];

  async function stopRecording() {
    if (await stopRecordingConfirmationAlert(call, intl)) {
      await dismissBottomSheet();
      await stopCallRecording(call);
    }
  }

  if (EnableRecordings && call.hostId === call.myUserId) {
    extras.push(
      recordingOf(call)
        ? {
            icon: 'record-square-outline',
            text: formatMessage({id: 'mobile.calls_stop_recording', defaultMessage: 'Stop Recording'}),
            destructive: true,
            onPress: stopRecording,
            testID: 'call.stop_recording',
          }
        : {
            icon: 'record-circle-outline',
            text: formatMessage({id: 'mobile.calls_record', defaultMessage: 'Record'}),
            onPress: () => afterSheet(() => startCallRecording(call)),
            testID: 'call.record',
          },
    );
  }
  extras.push({
    icon: 'message-text-outline',
    text: formatMessage({id: 'mobile.calls_thread', defaultMessage: 'Thread'}),
    rowText: formatMessage({id: 'mobile.calls_call_thread', defaultMessage: 'Call Thread'}),
    onPress: () => afterSheet(() => switchToCallThread(call)),
    testID: 'call.thread',
  });
  if ((call.capState?.start_at ?? 0) > (call.capState?.end_at ?? 0)) {
    extras.push({
      icon: 'closed-caption-outline',
      text: formatMessage({id: 'mobile.calls_captions', defaultMessage: 'Captions'}),
      rowText: hasCaptions
        ? formatMessage({id: 'mobile.calls_hide_cc', defaultMessage: 'Hide live captions'})
        : formatMessage({id: 'mobile.calls_show_cc', defaultMessage: 'Show live captions'}),
      isOn: hasCaptions,
      onPress: () => afterSheet(toggleCaptions),
      testID: 'call.captions',
    });
  }
  return extras;
}

function MuteBar({icon, text, isUnavailable, isTalking, onPress, testID}: ButtonProps & {isTalking: boolean}) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const barStyle = usePressableOpacityStyle([styles.mute, isTalking && {backgroundColor: theme.onlineIndicator}]);
  return (
    <PressArea disabled={isUnavailable} onPress={onPress} style={barStyle} testID={testID}>
      <UnavailableIconWrapper name={icon} size={32} style={styles.icon} unavailable={Boolean(isUnavailable)} />
      <Text maxFontSizeMultiplier={MUTE_SCALE} style={[styles.muteText, isUnavailable && styles.dim]}>
        {text}
      </Text>
    </PressArea>
  );
}

function CircleButton(props: ButtonProps) {
  const {icon, text, onPress, color, destructive, isOn, isSwitch, isUnavailable = false, isSmall, testID} = props;
  const styles = getStyles(useTheme());
  const buttonStyle = usePressableOpacityStyle(styles.button);
  const press = usePreventDoubleTap(onPress);
  return (
    <PressArea onPress={() => (isSwitch ? onPress() : press())} aria-pressed={isOn} style={buttonStyle} testID={testID}>
      <View
        style={[
          styles.circle,
          isSmall && styles.smallCircle,
          color !== undefined && {backgroundColor: color},
          destructive && styles.destructive,
          isOn && styles.on,
        ]}
      >
        <UnavailableIconWrapper
          name={icon}
          size={32}
          style={isOn ? styles.iconOn : styles.icon}
          unavailable={isUnavailable}
        />
      </View>
      <Text numberOfLines={2} style={styles.text}>
        {text}
      </Text>
    </PressArea>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  panel: {paddingTop: 8, paddingHorizontal: 14, gap: 8},
  portraitPanel: {paddingTop: 14, gap: 14, backgroundColor: changeOpacity(theme.buttonColor, 0.08)},
  mute: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 20,
    backgroundColor: changeOpacity(theme.buttonColor, 0.12),
  },
  muteText: {...typography('Heading', 400, 'SemiBold', MUTE_SCALE), flexShrink: 1, color: theme.buttonColor},
  dim: {opacity: 0.32},
  // Long labels in large letters need a second row.
  circles: {flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-evenly', columnGap: 4, rowGap: 12},
  landscapeCircles: {justifyContent: 'center', columnGap: 12},
  button: {flexShrink: 1, minWidth: 60, alignItems: 'center', gap: 4, borderRadius: 8},
  circle: {
    width: 60,
    height: 60,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 30,
    backgroundColor: changeOpacity(theme.buttonColor, 0.12),
  },
  smallCircle: {width: 52, height: 52},
  destructive: {backgroundColor: THEMES.denim.dndIndicator},
  on: {backgroundColor: '#fff'},
  icon: {color: theme.buttonColor},
  iconOn: {color: makeCallsTheme(theme).callsBg},
  text: {
    ...typography('Body', 75, 'SemiBold'),
    maxWidth: aroundText(112),
    textAlign: 'center',
    color: theme.buttonColor,
  },
}));
