import {useIntl} from 'react-intl';

import {MenuRow} from '@/components/menu/menu_row';
import {useServerUrl} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';

import {useChannelCalls} from './channel_state';
import {enableChannelCalls} from './load';
import {useCallsConfig} from './state';
import {useTryCallsFunction} from './use_try_calls';

/** The row that switches calls on or off for everybody in the channel. */
export function ChannelInfoEnableCalls({channelId}: {channelId: string}) {
  const {formatMessage} = useIntl();
  const serverUrl = useServerUrl();
  const {pluginEnabled} = useCallsConfig(serverUrl);
  const {isEnabled} = useChannelCalls(channelId);
  const [toggle, suffix] = useTryCallsFunction(() =>
    tellingFailure(enableChannelCalls(serverUrl, channelId, !isEnabled)),
  );
  const label = isEnabled
    ? formatMessage({id: 'mobile.calls_disable', defaultMessage: 'Disable calls'})
    : formatMessage({id: 'mobile.calls_enable', defaultMessage: 'Enable calls'});
  return pluginEnabled ? (
    <MenuRow leftIcon='phone' text={label + suffix} onPress={toggle} testID='channel_settings.enable_calls.option' />
  ) : null;
}
