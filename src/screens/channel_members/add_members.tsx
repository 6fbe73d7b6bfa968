import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';

import {addMembersToChannel} from '@/actions/remote/channel_member';
import {fetchProfilesNotInChannel, searchProfiles} from '@/actions/remote/user';
import {SearchBar} from '@/components/search/search_bar';
import {useNameSearch} from '@/components/search/use_name_search';
import {BusyScreen} from '@/components/states/busy_screen';
import {SelectedUsers} from '@/components/user/selected_users';
import {useSelection} from '@/components/user/use_selection';
import {usernamesFirst} from '@/components/user/user_list/people';
import {ServerUserList} from '@/components/user/user_list/server_user_list';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {observeChannel} from '@/database/queries/channel';
import {useServer, useServerUrl} from '@/database/server_context';
import {alertErrorWithFallback} from '@/managers/alerts';
import {useClose} from '@/managers/navigation/back';
import {showAddChannelMembersSnackbar} from '@/managers/snack_bar';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {isDeactivated} from '@/utils/user';

import {AccessNotice} from './access_notice';

const messages = defineMessages({
  add: {id: 'channel_add_members.add_members.button', defaultMessage: 'Add Members'},
  failed: {
    id: 'mobile.channel_add_members.error',
    defaultMessage: 'There has been an error and we could not add those users to the channel.',
  },
  restricted: {
    id: 'channel.abac_policy_enforced.description',
    defaultMessage: 'Only people who match the specified access rules can be selected and added to this channel.',
  },
});

export function ChannelAddMembers({channelId}: {channelId: string}) {
  const {database} = useServer();
  const channel = useObserved(() => observeChannel(database, channelId), [database, channelId]);
  return channel && <MemberPicker channel={channel} />;
}

function MemberPicker({channel}: {channel: ChannelModel}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const {term, findNext, field} = useNameSearch();
  const {selectedIds, toggle} = useSelection();
  const [showsNotice, setShowsNotice] = useState(Boolean(channel.abacPolicyEnforced));

  function pick({id}: {id: string}) {
    findNext();
    toggle(id);
  }

  const close = useClose();
  const [add, isAdding] = useOneAtATime(async () => {
    const result = await addMembersToChannel(serverUrl, channel.id, [...selectedIds]);
    if ('error' in result) {
      alertErrorWithFallback(intl, result.error, messages.failed);
      return;
    }
    await close();
    showAddChannelMembersSnackbar(selectedIds.size);
  });

  return (
    <BusyScreen isBusy={isAdding} testID='add_members.screen'>
      {showsNotice && (
        <AccessNotice
          channelId={channel.id}
          text={intl.formatMessage(messages.restricted)}
          isDismissable
          onDismissClick={() => setShowsNotice(false)}
          location={Screens.CHANNEL_ADD_MEMBERS}
          testID='add_members.notice'
        />
      )}
      <SearchBar {...field} containerStyle={styles.field} testID='add_members.search_bar' />
      <ServerUserList
        term={term}
        selectedIds={selectedIds}
        maxSelected={Infinity}
        handleSelectProfile={pick}
        fetchFunction={(page) => fetchOutsiders(serverUrl, channel, page)}
        searchFunction={(text) => searchOutsiders(serverUrl, channel, text)}
        createFilter={usernamesFirst()}
        location={Screens.CHANNEL_ADD_MEMBERS}
        testID='add_members.user_list'
      />
      <SelectedUsers
        selectedIds={selectedIds}
        onRemove={toggle}
        onPress={add}
        buttonIcon='account-plus-outline'
        buttonText={intl.formatMessage(messages.add)}
        testID='add_members.selected'
      />
    </BusyScreen>
  );
}

async function fetchOutsiders(serverUrl: string, {id, teamId, isGroupConstrained}: ChannelModel, page: number) {
  const result = await fetchProfilesNotInChannel(serverUrl, teamId, id, isGroupConstrained, page);
  return 'error' in result ? undefined : result.users.filter((user) => !isDeactivated(user));
}

async function searchOutsiders(serverUrl: string, {id, teamId}: ChannelModel, term: string) {
  const options = {team_id: teamId, not_in_channel_id: id, allow_inactive: false};
  const result = await searchProfiles(serverUrl, term.toLowerCase(), options);
  return 'error' in result ? undefined : result.data;
}

const styles = StyleSheet.create({field: {margin: 12}});
