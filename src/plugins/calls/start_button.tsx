import {useState} from 'react';
import {useIntl} from 'react-intl';

import {OptionBox, TILE} from '@/components/menu/option_box';
import {Loading} from '@/components/states/loading';
import {useServerUrl} from '@/database/server_context';
import {useClose} from '@/managers/navigation/back';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {joinFromView} from './join';
import {leaveCallConfirmation} from './leave';
import {useChannelsWithCalls, useCurrentCall, useGlobalCallsState} from './state';
import {useTryCallsFunction} from './use_try_calls';

type Props = {channelId: string; testID?: string};

/** The button in a channel's info that starts, joins or leaves its call. */
export function ChannelInfoStartButton({channelId, testID}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const hasCall = useChannelsWithCalls(serverUrl)[channelId] ?? false;
  const current = useCurrentCall();
  const isInCall = current?.serverUrl === serverUrl && current.channelId === channelId;
  const isJoining = useGlobalCallsState().joiningChannelId === channelId;
  const close = useClose();
  // The new call is known before the user is in it.
  const [isNew, setIsNew] = useState(false);

  const [tryCall, suffix, isAsking] = useTryCallsFunction(async () => {
    setIsNew(!hasCall);
    await joinFromView(serverUrl, {channelId, intl});
    await close();
  });
  const [press] = useOneAtATime(async () => {
    if (!isInCall) {
      await tryCall();
    } else if (await leaveCallConfirmation(intl)) {
      await close();
    }
  });

  if (isJoining || isAsking) {
    return (
      <Loading
        size='small'
        containerStyle={styles.joining}
        footerText={
          isNew || !hasCall
            ? intl.formatMessage({id: 'mobile.calls_starting', defaultMessage: 'Starting...'})
            : intl.formatMessage({id: 'mobile.calls_joining', defaultMessage: 'Joining...'})
        }
        footerTextStyles={styles.joiningText}
      />
    );
  }
  const label = hasCall
    ? intl.formatMessage({id: 'mobile.calls_join_call', defaultMessage: 'Join call'})
    : intl.formatMessage({id: 'mobile.calls_start_call', defaultMessage: 'Start call'});
  return (
    <OptionBox
      text={label + suffix}
      iconName={hasCall ? 'phone-in-talk' : 'phone'}
      isActive={hasCall}
      isDestructive={isInCall}
      destructiveText={intl.formatMessage({id: 'mobile.calls_leave_call', defaultMessage: 'Leave call'})}
      destructiveIconName='phone-hangup'
      onPress={press}
      testID={testID}
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  joining: {...TILE, backgroundColor: changeOpacity(theme.buttonBg, 0.08)},
  joiningText: {...typography('Body', 50, 'SemiBold'), color: theme.buttonBg},
}));
