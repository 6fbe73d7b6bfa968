import {type ReactNode, useEffect, useMemo} from 'react';
import {View} from 'react-native';
import {SafeAreaInsetsContext, useSafeAreaInsets} from 'react-native-safe-area-context';
import {map, of, switchMap} from 'rxjs';

import {withServerDatabase} from '@/components/providers/with_server_database';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {findServerDatabase} from '@/database/manager/open_databases';
import {latestOf, observeAllActiveServers} from '@/database/queries/servers';
import {observeCurrentChannelId} from '@/database/queries/system';
import {observeCurrentUser} from '@/database/queries/user';
import {isChannelInSight, usePageOnTop} from '@/managers/navigation/store';
import {useAppState} from '@/platform/app_state';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {startDetached} from '@/utils/detached';
import {select} from '@/utils/select';

import {MAX_INVITATIONS, playIncomingCallsRinging} from '../incoming_calls';
import {type IncomingCall, useCurrentCall, useIncomingCalls} from '../state';
import {CallsThemeProvider} from '../theme_provider';
import {CallNotification} from './call_notification';
import {CurrentCallBar} from './current_call_bar';

/**
 * Draws the pages, and above them the call that the user is in and those that ring, on whichever server. The pages get
 * shorter by these bars, which therefore cover nothing.
 */
export function CallsAbovePages({children}: {children: ReactNode}) {
  const insets = useSafeAreaInsets();
  const {incomingCalls} = useIncomingCalls();
  const invitations = useInvitations(incomingCalls).slice(-MAX_INVITATIONS);
  const page = usePageOnTop();
  const isAwayFromCall = useCurrentCall() !== null && page !== Screens.CALL;
  const hasBars = isAwayFromCall || invitations.length > 0;
  const insetsOfPages = useMemo(() => (hasBars ? {...insets, top: 0} : insets), [insets, hasBars]);
  return (
    <View style={TURNED}>
      <View style={FILL}>
        <SafeAreaInsetsContext value={insetsOfPages}>{children}</SafeAreaInsetsContext>
      </View>
      {hasBars && <Bars isAwayFromCall={isAwayFromCall} invitations={invitations} />}
      {incomingCalls.map((call) => (
        <Ringing key={call.callID} {...call} />
      ))}
    </View>
  );
}

const FILL = {flex: 1} as const;
/** The bars stand above the page but come after it in order, so that the keyboard's focus begins in the page. */
const TURNED = {flex: 1, flexDirection: 'column-reverse'} as const;

type Props = {isAwayFromCall: boolean; invitations: IncomingCall[]};

const Bars = withServerDatabase(function CallBars({isAwayFromCall, invitations}: Props) {
  const styles = getStyles(useTheme());
  const {top} = useSafeAreaInsets();
  return (
    <View style={[styles.strip, {paddingTop: top + 8}]}>
      <View style={styles.bars}>
        {isAwayFromCall && (
          <CallsThemeProvider>
            <CurrentCallBar />
          </CallsThemeProvider>
        )}
        {invitations.map((call) => (
          <CallNotification key={call.callID} incomingCall={call} />
        ))}
      </View>
    </View>
  );
});

/** Leaves out the call of the conversation on screen, where a banner already invites to it. */
function useInvitations(incomingCalls: IncomingCall[]): IncomingCall[] {
  const isRinging = incomingCalls.length > 0;
  const current = useObserved(() => (isRinging ? observeCurrentChannel() : of<CurrentChannel>({})), [isRinging]);
  const showsChannel = isChannelInSight(usePageOnTop());
  return incomingCalls.filter(
    ({serverUrl, channelID}) =>
      current && !(showsChannel && current.serverUrl === serverUrl && current.channelId === channelID),
  );
}

type CurrentChannel = {serverUrl?: string; channelId?: string};

function observeCurrentChannel() {
  return select(observeAllActiveServers(), (servers) => latestOf(servers)?.url ?? '').pipe(
    switchMap((serverUrl) => {
      const database = findServerDatabase(serverUrl);
      return database
        ? observeCurrentChannelId(database).pipe(map((channelId): CurrentChannel => ({serverUrl, channelId})))
        : of<CurrentChannel>({});
    }),
  );
}

/** Rings once for its call, as soon as nothing else does. */
function Ringing({serverUrl, callID}: IncomingCall) {
  const appState = useAppState();
  const {currentRingingCallId} = useIncomingCalls();
  const database = findServerDatabase(serverUrl);
  const status = useObserved(
    () => (database ? select(observeCurrentUser(database), (user) => user?.status ?? '') : of('')),
    [database],
  );
  useEffect(() => {
    if (status !== undefined) {
      startDetached(playIncomingCallsRinging(serverUrl, callID, status), 'Ringing');
    }
  }, [serverUrl, callID, appState, status, currentRingingCallId]);
  return null;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  strip: {paddingBottom: 8, backgroundColor: theme.sidebarBg},
  // In a wide window the buttons stay beside the names.
  bars: {width: '100%', maxWidth: 600, alignSelf: 'center', gap: 8},
}));
