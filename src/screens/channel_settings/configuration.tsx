import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {ScrollView, StyleSheet} from 'react-native';

import {channelAutotranslations, setChannelAutotranslation} from '@/actions/remote/channel_change';
import {fetchChannelSharedRemotes} from '@/actions/remote/shared_channel';
import {OptionItem} from '@/components/option_item';
import {useSettingSwitch} from '@/components/settings/use_setting_switch';
import {Screens} from '@/constants/screens';
import {PAGE_COLUMN} from '@/constants/view';
import {useObservedAll} from '@/database/hooks';
import {observeChannel, observeChannelAutotranslation} from '@/database/queries/channel';
import {observeChannelRights} from '@/database/queries/channel_rights';
import {useServer, useServerUrl} from '@/database/server_context';
import {setCallback} from '@/managers/navigation/callbacks';
import {navigateToChannelInfoScreen} from '@/managers/navigation/navigate';
import {observeCallsConfig} from '@/plugins/calls/state';
import {useFetchOnOpen} from '@/utils/hooks/use_fetch_on_open';

const messages = defineMessages({
  translate: {id: 'channel_settings.channel_autotranslation', defaultMessage: 'Auto-translation'},
  translateHelp: {
    id: 'channel_settings.channel_autotranslation_description',
    defaultMessage:
      'When enabled, channel members can turn on auto-translation to view messages in their preferred language.',
  },
  translateFailed: {
    id: 'channel_settings.channel_autotranslation_failed',
    defaultMessage: 'An error occurred trying to enable automatic translation for channel {displayName}',
  },
  share: {id: 'channel_settings.share_with_connected_workspaces', defaultMessage: 'Share with connected workspaces'},
  counting: {id: 'channel_settings.share_with_connected_workspaces_loading', defaultMessage: 'Loading…'},
  countFailed: {
    id: 'channel_settings.share_with_connected_workspaces_load_error',
    defaultMessage: 'Could not load connection count',
  },
  on: {id: 'channel_settings.share_on', defaultMessage: 'On'},
  off: {id: 'channel_settings.share_off', defaultMessage: 'Off'},
});

type RowProps = {channelId: string; displayName: string};

export function ChannelConfiguration({channelId}: {channelId: string}) {
  const {serverUrl, database} = useServer();
  const facts = useObservedAll(
    () => ({
      channel: observeChannel(database, channelId),
      rights: observeChannelRights(database, channelId, observeCallsConfig(serverUrl)),
      isTranslated: observeChannelAutotranslation(database, channelId),
    }),
    [serverUrl, database, channelId],
  );
  if (!facts?.channel || !facts.rights) {
    return null;
  }

  const {channel, rights, isTranslated} = facts;
  const row = {channelId, displayName: channel.displayName};
  return (
    <ScrollView contentContainerStyle={styles.column} testID='channel_configuration.screen'>
      {rights.canManageAutotranslations && <ChannelAutotranslation {...row} isOn={isTranslated} />}
      {rights.canManageSharedChannel && <ShareWithConnectedWorkspaces {...row} isShared={channel.shared} />}
    </ScrollView>
  );
}

function ChannelAutotranslation({channelId, displayName, isOn}: RowProps & {isOn: boolean}) {
  const {formatMessage} = useIntl();
  const serverUrl = useServerUrl();
  const toggle = useSettingSwitch({
    selected: channelAutotranslations.useLatest(serverUrl, channelId, isOn),
    send: (turnsOn) => setChannelAutotranslation(serverUrl, channelId, turnsOn),
    fallback: messages.translateFailed,
    displayName,
  });
  return (
    <OptionItem
      type='toggle'
      icon='translate'
      label={formatMessage(messages.translate)}
      description={formatMessage(messages.translateHelp)}
      {...toggle}
      testID='channel_configuration.autotranslation'
    />
  );
}

function ShareWithConnectedWorkspaces({channelId, displayName, isShared}: RowProps & {isShared: boolean}) {
  const {formatMessage} = useIntl();
  const serverUrl = useServerUrl();
  const [count, setCount] = useState<number | 'counting' | 'countFailed'>('counting');
  const {refresh} = useFetchOnOpen(async () => {
    const result = await fetchChannelSharedRemotes(serverUrl, channelId);
    setCount('error' in result ? 'countFailed' : result.remotes.length);
  });
  const open = () => {
    setCallback(Screens.CHANNEL_SHARE, refresh);
    navigateToChannelInfoScreen(Screens.CHANNEL_SHARE, {channelId, displayName});
  };

  const isOn = isShared && typeof count === 'number' && count > 0;
  function describe() {
    if (typeof count === 'string') {
      return formatMessage(messages[count]);
    }
    return isOn
      ? formatMessage(
          {
            id: 'channel_settings.shared_with_connections',
            defaultMessage: 'Shared with {count, plural, one {# connection} other {# connections}}',
          },
          {count},
        )
      : undefined;
  }
  return (
    <OptionItem
      type='arrow'
      icon='circle-multiple-outline'
      label={formatMessage(messages.share)}
      description={describe()}
      info={formatMessage(isOn ? messages.on : messages.off)}
      disabled={count === 'counting'}
      action={() => open()}
      testID='channel_configuration.share'
    />
  );
}

const styles = StyleSheet.create({
  column: {...PAGE_COLUMN, gap: 8, paddingVertical: 16},
});
