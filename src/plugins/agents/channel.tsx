import {useIntl} from 'react-intl';

import {MenuRow} from '@/components/menu/menu_row';
import {afterSheet, bottomSheet} from '@/managers/navigation/sheet';

import {ChannelSummarySheet} from './summary/channel_summary_sheet';

/** The row in a channel's menu that opens `ChannelSummarySheet`. */
export function AskAgentsOption({channelId}: {channelId: string}) {
  const openSummary = () => bottomSheet(() => <ChannelSummarySheet channelId={channelId} />);
  return (
    <MenuRow
      inSheet
      leftIcon='creation-outline'
      text={useIntl().formatMessage({id: 'agents.channel_summary.ask_agents', defaultMessage: 'Ask Agents'})}
      onPress={() => afterSheet(openSummary)}
      testID='channel.quick_actions.ask_agents'
    />
  );
}
