import {useState} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';

import {enterChannel} from '@/actions/remote/channel_join';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {SearchBar} from '@/components/search/search_bar';
import {BusyScreen} from '@/components/states/busy_screen';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import {observeCanViewArchivedChannels, observeConfigBooleanValue} from '@/database/queries/config';
import {observeCurrentTeamId} from '@/database/queries/system';
import {observeCanCreateChannels} from '@/database/queries/team_rights';
import {useServer, useServerUrl} from '@/database/server_context';
import {alertErrorWithFallback, JOIN_FAILED} from '@/managers/alerts';
import {navigateToScreenWithBaseRoute} from '@/managers/navigation/navigate';
import {getRouterPath} from '@/managers/navigation/paths';
import type {RawChannel} from '@/types/channel';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {ChannelDropdown} from './channel_dropdown';
import {ChannelList} from './channel_list';
import {type BrowseType, useChannels} from './use_channels';

export function BrowseChannels() {
  const {database} = useServer();
  const facts = useObservedAll(
    () => ({
      teamId: observeCurrentTeamId(database),
      canCreateChannels: observeCanCreateChannels(database),
      canShowArchivedChannels: observeCanViewArchivedChannels(database),
      sharedChannelsEnabled: observeConfigBooleanValue(database, 'ExperimentalSharedChannels'),
    }),
    [database],
  );
  return facts && <ChannelBrowser {...facts} />;
}

type Props = {
  teamId: string;
  canCreateChannels: boolean;
  canShowArchivedChannels: boolean;
  sharedChannelsEnabled: boolean;
};

function ChannelBrowser({teamId, canCreateChannels, canShowArchivedChannels, sharedChannelsEnabled}: Props) {
  const [term, setTerm] = useState('');
  const [type, setType] = useState<BrowseType>('public');
  const list = useChannels(teamId, type, term);
  const [join, isJoining] = useJoin(teamId);
  useHeaderButton({
    text: useIntl().formatMessage({id: 'mobile.create_channel', defaultMessage: 'Create'}),
    onPress: () =>
      navigateToScreenWithBaseRoute(getRouterPath(Screens.BROWSE_CHANNELS), Screens.CREATE_OR_EDIT_CHANNEL),
    disabled: isJoining,
    hidden: !canCreateChannels,
    testID: 'browse_channels.create.button',
  });

  const types: BrowseType[] = [
    'public',
    ...(canShowArchivedChannels ? (['archived'] as const) : []),
    ...(sharedChannelsEnabled ? (['shared'] as const) : []),
  ];
  return (
    <BusyScreen isBusy={isJoining} testID='browse_channels.screen'>
      <SearchBar
        value={term}
        onChangeText={setTerm}
        onCancel={() => setTerm('')}
        containerStyle={styles.field}
        testID='browse_channels.search_bar'
      />
      {types.length > 1 && <ChannelDropdown types={types} selected={type} onSelect={setType} />}
      <ChannelList key={type} {...list} term={term} onSelect={join} />
    </BusyScreen>
  );
}

/** Joins a channel and opens it. */
function useJoin(teamId: string) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  return useOneAtATime(async (channel: RawChannel) => {
    const result = await enterChannel(serverUrl, channel.id, {teamId});
    if ('error' in result) {
      alertErrorWithFallback(intl, result.error, JOIN_FAILED, {displayName: channel.display_name});
    }
  });
}

const styles = StyleSheet.create({field: {margin: 12}});
