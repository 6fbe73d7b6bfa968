import {type ReactNode, useEffect, useState} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, Text, useWindowDimensions, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {PressArea} from '@/components/press/press_area';
import {LoadingView} from '@/components/states/loading';
import {MessageBarType} from '@/constants/call';
import {Screens} from '@/constants/screens';
import {useLeaveWhen} from '@/managers/navigation/back';
import {callMedia} from '@/platform/calls';
import {device, useIsTablet} from '@/platform/device';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {displayUsername} from '@/utils/user';

import {MessageBar} from '../../bars/message_bar';
import {setCallQualityAlertDismissed, setMicPermissionsErrorDismissed} from '../../current_call';
import {type CurrentCallView, useCurrentCallView} from '../../current_call_view';
import {usePermissionsChecker} from '../../microphone';
import {makeCallsTheme} from '../../theme';
import {CallsThemeProvider} from '../../theme_provider';
import {Captions} from './captions';
import {ControlPanel, LeaveButton} from './control_panel';
import {CallHeader} from './header';
import {ParticipantGrid} from './participant_grid';
import {ReactionStream} from './reactions';

/** The screen of the current call. The call goes on when it closes, and it closes when the call ends. */
export function CallScreen() {
  const styles = getStyles(useTheme());
  const view = useCurrentCallView();
  useLeaveWhen(Screens.CALL, !view);
  useEffect(() => {
    device.unlockOrientation();
    return device.lockPortrait;
  }, []);
  return (
    <CallsThemeProvider>
      <SafeAreaView edges={['top', 'left', 'right']} style={styles.screen} testID='call.screen'>
        {view && (view.sessions[view.call.mySessionId] ? <JoinedCall {...view} /> : <CallToCome {...view} />)}
      </SafeAreaView>
    </CallsThemeProvider>
  );
}

function CallToCome(view: CurrentCallView) {
  const theme = useTheme();
  const {buttonColor} = theme;
  const styles = getStyles(theme);
  const {formatMessage} = useIntl();
  return (
    <>
      <CallHeader {...view} />
      <LoadingView
        color={buttonColor}
        footerText={formatMessage({id: 'mobile.calls_joining', defaultMessage: 'Joining...'})}
        footerTextStyles={{textAlign: 'center', color: buttonColor}}
      />
      <SafeAreaView edges={['bottom']} style={styles.wayOut}>
        <LeaveButton />
      </SafeAreaView>
    </>
  );
}

function JoinedCall(view: CurrentCallView) {
  const {call, sessions} = view;
  const styles = getStyles(useTheme());
  const {width, height} = useWindowDimensions();
  const isLandscape = width > height;
  const isTablet = useIsTablet();
  // On a phone in landscape there is no room for the controls. They lie over the rest, and a press shows or hides them.
  const isLying = isLandscape && !isTablet;
  const [hasControls, setHasControls] = useState(false);
  const [hasCaptions, setHasCaptions] = useState(false);
  const isMicrophoneGranted = usePermissionsChecker();
  const toggleControls = isLying ? () => setHasControls(!hasControls) : undefined;
  const areControlsShown = !isLying || hasControls;
  // A shared screen is announced before its picture arrives.
  const isScreenShown = Boolean(call.screenOn && call.screenShareURL);
  const reactions = !isLandscape && call.reactionStream.length > 0 && <ReactionStream stream={call.reactionStream} />;

  return (
    <>
      {areControlsShown && (
        <View style={isLying && [styles.band, styles.top]}>
          <CallHeader {...view} />
        </View>
      )}
      {!(isLandscape && isScreenShown) && (
        <ParticipantGrid {...view} isCrowded={isLying || hasCaptions} onPress={toggleControls} />
      )}
      {isScreenShown && (
        <SharedScreen {...view} isNamed={!isLying} onPress={toggleControls}>
          {reactions}
        </SharedScreen>
      )}
      <View style={isLying && styles.bottom}>
        {hasCaptions && <Captions captions={call.captions} sessions={sessions} isLandscape={isLandscape} />}
        {!isScreenShown && reactions}
        <Notices {...view} isMicrophoneGranted={isMicrophoneGranted} />
        {areControlsShown && (
          <View style={isLying && styles.band}>
            <ControlPanel
              {...view}
              isLandscape={isLandscape}
              isMicrophoneGranted={isMicrophoneGranted}
              hasCaptions={hasCaptions}
              toggleCaptions={() => setHasCaptions((before) => !before)}
            />
          </View>
        )}
      </View>
    </>
  );
}

type SharedScreenProps = CurrentCallView & {isNamed: boolean; onPress?: () => void; children: ReactNode};

/** Its children lie over the name, since the picture would shrink and grow with each of them. */
function SharedScreen({call, sessions, isNamed, onPress, children}: SharedScreenProps) {
  const styles = getStyles(useTheme());
  const intl = useIntl();
  const name = displayUsername(sessions[call.screenOn]?.userModel, intl.locale);
  const label = intl.formatMessage(
    {id: 'mobile.calls_viewing_screen', defaultMessage: "You are viewing {name}'s screen"},
    {name},
  );
  return (
    <View style={styles.sharedScreen} testID='screen-share-container'>
      <callMedia.VideoView streamURL={call.screenShareURL} style={styles.video} />
      {isNamed && (
        <Text numberOfLines={1} style={styles.sharer}>
          {label}
        </Text>
      )}
      <View style={styles.overName}>{children}</View>
      {/* Lies over the picture, not around it: the picture would start anew whenever the phone is turned. */}
      {onPress && <PressArea onPress={onPress} accessibilityLabel={label} style={StyleSheet.absoluteFill} />}
    </View>
  );
}

function Notices({call, isMicrophoneGranted}: CurrentCallView & {isMicrophoneGranted: boolean}) {
  const styles = getStyles(useTheme());
  const isSilent = !isMicrophoneGranted && !call.micPermissionsErrorDismissed;
  return isSilent || call.callQualityAlert ? (
    <View style={styles.notices}>
      {isSilent && <MessageBar type={MessageBarType.Microphone} onDismiss={setMicPermissionsErrorDismissed} />}
      {call.callQualityAlert && (
        <MessageBar type={MessageBarType.CallQuality} onDismiss={setCallQualityAlertDismissed} />
      )}
    </View>
  ) : null;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  screen: {flex: 1, backgroundColor: makeCallsTheme(theme).callsBg},
  band: {backgroundColor: 'rgba(0,0,0,0.5)'},
  top: {position: 'absolute', zIndex: 1, top: 0, left: 0, right: 0},
  bottom: {position: 'absolute', bottom: 0, left: 0, right: 0, pointerEvents: 'box-none'},
  sharedScreen: {flex: 2, padding: 8, gap: 8},
  video: {flex: 1},
  overName: {position: 'absolute', left: 0, right: 0, bottom: 0, backgroundColor: makeCallsTheme(theme).callsBg},
  sharer: {...typography('Body', 100), textAlign: 'center', color: theme.buttonColor},
  notices: {gap: 8, marginBottom: 8},
  wayOut: {alignItems: 'center', paddingBottom: 16},
}));
