import {defineMessages, useIntl} from 'react-intl';
import {ScrollView, StyleSheet} from 'react-native';

import {MenuDivider} from '@/components/menu/menu_divider';
import {MenuRow} from '@/components/menu/menu_row';
import {Screens} from '@/constants/screens';
import {PAGE_COLUMN} from '@/constants/view';
import {useObservedAll} from '@/database/hooks';
import {observeChannel} from '@/database/queries/channel';
import {observeChannelRights} from '@/database/queries/channel_rights';
import {useServer} from '@/database/server_context';
import {navigateToChannelInfoScreen} from '@/managers/navigation/navigate';
import {ChannelInfoEnableCalls} from '@/plugins/calls/channel';
import {observeCallsConfig} from '@/plugins/calls/state';

import {Archive, Unarchive} from './archive';
import {ConvertPrivate} from './convert_private';

const labels = defineMessages({
  info: {id: 'screens.channel_info', defaultMessage: 'Channel info'},
  convertGM: {id: 'channel_info.convert_gm_to_channel', defaultMessage: 'Convert to a Private Channel'},
  configuration: {id: 'channel_settings.configuration', defaultMessage: 'Configuration'},
});

export function ChannelSettings({channelId}: {channelId: string}) {
  const {formatMessage} = useIntl();
  const {serverUrl, database} = useServer();
  const {channel, rights} =
    useObservedAll(
      () => ({
        channel: observeChannel(database, channelId),
        rights: observeChannelRights(database, channelId, observeCallsConfig(serverUrl)),
      }),
      [serverUrl, database, channelId],
    ) ?? {};
  if (!channel || !rights) {
    return null;
  }

  const title = formatMessage(labels.info);
  return (
    <ScrollView contentContainerStyle={styles.column} testID='channel_settings.screen'>
      {rights.canManageSettings && (
        <MenuRow
          leftIcon='information-outline'
          text={title}
          onPress={() => navigateToChannelInfoScreen(Screens.CREATE_OR_EDIT_CHANNEL, {channelId, title})}
          testID='channel_settings.channel_info.option'
        />
      )}
      {rights.canConvert && <ConvertPrivate channel={channel} />}
      {rights.canEnableDisableCalls && <ChannelInfoEnableCalls channelId={channelId} />}
      {rights.canConvertGM && (
        <MenuRow
          leftIcon='lock-outline'
          text={formatMessage(labels.convertGM)}
          onPress={() => navigateToChannelInfoScreen(Screens.CONVERT_GM_TO_CHANNEL, {channelId})}
          testID='channel_settings.convert_gm_to_channel.option'
        />
      )}
      {(rights.canManageAutotranslations || rights.canManageSharedChannel) && (
        <MenuRow
          leftIcon='tune'
          text={formatMessage(labels.configuration)}
          onPress={() =>
            navigateToChannelInfoScreen(Screens.CHANNEL_CONFIGURATION, {channelId, subtitle: channel.displayName})
          }
          testID='channel_settings.configuration.option'
        />
      )}
      {(rights.canArchive || rights.canUnarchive) && <MenuDivider />}
      {rights.canArchive && <Archive channel={channel} />}
      {rights.canUnarchive && <Unarchive channel={channel} />}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  column: {...PAGE_COLUMN, paddingVertical: 16},
});
