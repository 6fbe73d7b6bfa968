import {ScrollView, StyleSheet, View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import {ChannelActions} from '@/components/channel_actions/channel_actions';
import {LeaveChannelLabel, useLeavableChannel} from '@/components/channel_actions/leave_channel';
import {ChannelBookmarks} from '@/components/channel_bookmarks/bookmarks';
import {MenuDivider} from '@/components/menu/menu_divider';
import {PAGE_COLUMN} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observeChannel} from '@/database/queries/channel';
import {observeChannelBookmarksEnabled} from '@/database/queries/features';
import {useServer} from '@/database/server_context';
import {navigateBack} from '@/managers/navigation/navigate';
import {ChannelInfoAppBindings} from '@/plugins/apps/channel';

import {Extra} from './extra';
import {Options} from './options';
import {Title} from './title';

export function ChannelInfo({channelId}: {channelId: string}) {
  const {database} = useServer();
  const {left, right, bottom} = useSafeAreaInsets();
  const channel = useObserved(() => observeChannel(database, channelId), [database, channelId]);
  const isBookmarksEnabled = useObserved(() => observeChannelBookmarksEnabled(database), [database]);
  const leavable = useLeavableChannel(channelId);

  return (
    <ScrollView
      contentContainerStyle={{paddingLeft: left, paddingRight: right, paddingBottom: bottom}}
      testID='channel_info.screen'
    >
      {channel && (
        <View style={styles.column}>
          <View style={styles.head}>
            <Title channel={channel} />
            {isBookmarksEnabled && <ChannelBookmarks channelId={channelId} />}
            <ChannelActions channelId={channelId} inModal testID='channel_info.channel_actions' />
            <Extra channel={channel} />
          </View>
          <MenuDivider />
          <Options channel={channel}>
            <MenuDivider />
            <ChannelInfoAppBindings channelId={channelId} dismissChannelInfo={navigateBack} />
            {leavable && <LeaveChannelLabel channel={leavable} testID='channel_info.options.leave_channel.option' />}
          </Options>
        </View>
      )}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  column: {...PAGE_COLUMN, paddingVertical: 24},
  head: {gap: 16, marginBottom: 8},
});
