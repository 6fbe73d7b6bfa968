import {StyleSheet, View} from 'react-native';

import {OPTIONS_HEIGHT} from '@/components/menu/option_box';
import {General} from '@/constants/general';
import {useObservedAll} from '@/database/hooks';
import {observeChannel} from '@/database/queries/channel';
import {observeCanAddMembers} from '@/database/queries/channel_rights';
import {useServer} from '@/database/server_context';
import {dismissBottomSheet} from '@/managers/navigation/sheet';
import {useChannelCalls} from '@/plugins/calls/channel_state';
import {ChannelInfoStartButton} from '@/plugins/calls/start_button';
import {isArchived, isTypeDMorGM} from '@/utils/channel';
import {select} from '@/utils/select';

import {AddMembersBox, FavoriteBox, MutedBox, SetHeaderBox} from './boxes';
import {CopyChannelLinkBox} from './copy_link';

type Props = {
  channelId: string;
  /** True on the info screen, false in the sheet of quick actions. */
  inModal?: boolean;
  testID: string;
};

export function ChannelActions({channelId, inModal = false, testID}: Props) {
  const {isDMorGM, canAddMembers, hasCallTile, hasLinkTile} = useChannelTiles(channelId);
  return (
    <View style={styles.row}>
      <FavoriteBox channelId={channelId} showSnackBar={!inModal} testID={testID} />
      <MutedBox channelId={channelId} showSnackBar={!inModal} testID={testID} />
      {isDMorGM && <SetHeaderBox channelId={channelId} inModal={inModal} testID={`${testID}.set_header.action`} />}
      {canAddMembers && (
        <AddMembersBox channelId={channelId} inModal={inModal} testID={`${testID}.add_members.action`} />
      )}
      {hasLinkTile && (
        <CopyChannelLinkBox
          channelId={channelId}
          onAnimationEnd={inModal ? undefined : dismissBottomSheet}
          testID={`${testID}.copy_channel_link.action`}
        />
      )}
      {hasCallTile && <ChannelInfoStartButton channelId={channelId} testID={`${testID}.join_start_call.action`} />}
    </View>
  );
}

/** There is room for four tiles. Where one starts a call, copying the link moves into the list below them. */
export function useChannelTiles(channelId: string) {
  const {database} = useServer();
  const calls = useChannelCalls(channelId);
  const {type, mayCall, canAddMembers} =
    useObservedAll(
      () => ({
        type: select(observeChannel(database, channelId), (channel) => channel?.type),
        mayCall: select(observeChannel(database, channelId), (channel) => channel && !isArchived(channel)),
        canAddMembers: observeCanAddMembers(database, channelId),
      }),
      [database, channelId],
    ) ?? {};
  const isDMorGM = isTypeDMorGM(type);
  const hasLink = Boolean(type) && !isDMorGM;
  const hasCallTile = mayCall && calls.isEnabled && (calls.groupCallsAllowed || type === General.DM_CHANNEL);
  return {
    isDMorGM,
    canAddMembers,
    hasCallTile,
    hasLinkTile: hasLink && !hasCallTile,
    hasLinkRow: hasLink && hasCallTile,
  };
}

const styles = StyleSheet.create({row: {height: OPTIONS_HEIGHT, flexDirection: 'row', gap: 8}});
