import {useEffect} from 'react';
import {StyleSheet, View} from 'react-native';
import {of} from 'rxjs';

import {useObserved} from '@/database/hooks';
import {findServerDatabase} from '@/database/manager/open_databases';
import {observeCurrentUser} from '@/database/queries/user';
import {useServerUrl} from '@/database/server_context';
import {useAppState} from '@/platform/app_state';
import {startDetached} from '@/utils/detached';
import {select} from '@/utils/select';

import {useShowsJoinBanner} from '../channel_state';
import {playIncomingCallsRinging} from '../incoming_calls';
import {type IncomingCall, useCurrentCall, useIncomingCalls} from '../state';
import {CallsThemeProvider} from '../theme_provider';
import {CallNotification} from './call_notification';
import {CurrentCallBar} from './current_call_bar';
import {JoinCallBanner} from './join_call_banner';

/** The bars about calls over the top of a channel or a thread. It takes no room itself: what follows lies beneath. */
export function FloatingCallContainer({channelId}: {channelId: string}) {
  const showsJoinBanner = useShowsJoinBanner(useServerUrl(), channelId);
  return (
    <View style={styles.anchor}>
      <View style={[styles.bars, styles.top]}>
        {showsJoinBanner && <JoinCallBanner channelId={channelId} />}
        <OngoingCall />
        <IncomingCallsContainer channelId={channelId} />
      </View>
    </View>
  );
}

/** For other places where people stay during a call: nobody should have to look for the microphone's switch. */
export function CallInProgress() {
  return (
    useCurrentCall() && (
      <View style={styles.inFlow}>
        <OngoingCall />
      </View>
    )
  );
}

function OngoingCall() {
  return (
    useCurrentCall() && (
      <CallsThemeProvider>
        <CurrentCallBar />
      </CallsThemeProvider>
    )
  );
}

/** Who is calling, over the bottom of the channel list. */
export function FloatingIncomingCalls() {
  return (
    <View style={[styles.bars, styles.bottom]}>
      <IncomingCallsContainer />
    </View>
  );
}

/** The call of the channel on screen rings too, but the banner tells of it. */
function IncomingCallsContainer({channelId}: {channelId?: string}) {
  const serverUrl = useServerUrl();
  return useIncomingCalls().incomingCalls.map((call) => (
    <View key={call.callID}>
      <Ringing {...call} />
      {(call.channelID !== channelId || call.serverUrl !== serverUrl) && <CallNotification incomingCall={call} />}
    </View>
  ));
}

function Ringing({serverUrl, callID}: IncomingCall) {
  const appState = useAppState();
  const database = findServerDatabase(serverUrl);
  const status = useObserved(
    () => (database ? select(observeCurrentUser(database), (user) => user?.status ?? '') : of('')),
    [database],
  );
  useEffect(() => {
    if (status !== undefined) {
      startDetached(playIncomingCallsRinging(serverUrl, callID, status), 'Ringing');
    }
  }, [serverUrl, callID, appState, status]);
  return null;
}

const styles = StyleSheet.create({
  anchor: {height: 0, zIndex: 1},
  bars: {position: 'absolute', left: 0, right: 0, gap: 8, pointerEvents: 'box-none'},
  top: {top: 8},
  bottom: {bottom: 8},
  inFlow: {gap: 8, paddingVertical: 8},
});
