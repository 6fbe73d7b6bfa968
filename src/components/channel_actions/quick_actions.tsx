import {View} from 'react-native';

import {BottomSheetContent} from '@/components/bottom_sheet/content';
import {MenuDivider} from '@/components/menu/menu_divider';
import {useServerUrl} from '@/database/server_context';
import {bottomSheet} from '@/managers/navigation/sheet';
import {AskAgentsOption} from '@/plugins/agents/channel';
import {useAgentsConfig} from '@/plugins/agents/config';
import {TactoraRunsOption, useHasTactoraRuns} from '@/plugins/tactoras/channel';

import {InfoBox} from './boxes';
import {ChannelActions, useChannelTiles} from './channel_actions';
import {CopyChannelLinkOption} from './copy_link';
import {LeaveChannelLabel, useLeavableChannel} from './leave_channel';

const TEST_ID = 'channel.quick_actions';

/** Returns a function that opens the sheet of quick actions, with the rows that the channel has by then. */
export function useChannelQuickActions(channelId: string): () => void {
  const optional = useOptionalRows(channelId);
  return () => bottomSheet(() => <ChannelQuickActions channelId={channelId} {...optional} />);
}

function useOptionalRows(channelId: string) {
  const {isDMorGM, hasLinkRow} = useChannelTiles(channelId);
  return {
    hasRuns: useHasTactoraRuns(channelId) && !isDMorGM,
    hasLinkRow,
    hasAgents: useAgentsConfig(useServerUrl()).pluginEnabled,
    leavable: useLeavableChannel(channelId),
  };
}

type Props = {channelId: string} & ReturnType<typeof useOptionalRows>;

function ChannelQuickActions({channelId, hasRuns, hasLinkRow, hasAgents, leavable}: Props) {
  return (
    <BottomSheetContent testID={TEST_ID}>
      <View style={{marginBottom: 8}}>
        <ChannelActions channelId={channelId} testID={TEST_ID} />
      </View>
      <InfoBox channelId={channelId} showAsLabel testID={`${TEST_ID}.channel_info.action`} />
      {hasRuns && <TactoraRunsOption channelId={channelId} location='quick_actions' />}
      {hasLinkRow && (
        <CopyChannelLinkOption channelId={channelId} inSheet testID={`${TEST_ID}.copy_channel_link.action`} />
      )}
      {hasAgents && <AskAgentsOption channelId={channelId} />}
      {leavable && (
        <>
          <MenuDivider />
          <LeaveChannelLabel channel={leavable} inSheet testID={`${TEST_ID}.leave_channel.action`} />
        </>
      )}
    </BottomSheetContent>
  );
}
