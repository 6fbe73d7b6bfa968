import {useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';

import {SearchBar} from '@/components/search/search_bar';
import {useNameSearch} from '@/components/search/use_name_search';
import {BusyScreen} from '@/components/states/busy_screen';
import {SelectedUsers} from '@/components/user/selected_users';
import {useSelection} from '@/components/user/use_selection';
import {fetchPeople, searchPeople, usernamesFirst} from '@/components/user/user_list/people';
import {ServerUserList} from '@/components/user/user_list/server_user_list';
import {General} from '@/constants/general';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import {observeCurrentTeamId, observeCurrentUserId} from '@/database/queries/system';
import {observeRestrictDirectMessage} from '@/database/queries/team_rights';
import {useServer} from '@/database/server_context';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {startConversation} from './start_conversation';

const {MAX_USERS_IN_GM} = General;

export function CreateDirectMessage() {
  const {database} = useServer();
  const current = useObservedAll(
    () => ({
      userId: observeCurrentUserId(database),
      teamId: observeCurrentTeamId(database),
      isRestricted: observeRestrictDirectMessage(database),
    }),
    [database],
  );
  return (
    current && (
      <PeoplePicker currentUserId={current.userId} teamId={current.isRestricted ? current.teamId : undefined} />
    )
  );
}

function PeoplePicker({currentUserId, teamId}: {currentUserId: string; teamId?: string}) {
  const intl = useIntl();
  const server = useServer();
  const {term, findNext, field} = useNameSearch();
  const {selectedIds, toggle, showToast, setShowToast} = useSelection(MAX_USERS_IN_GM);
  const [start, isStarting] = useOneAtATime((userIds: string[]) => startConversation(server, intl, userIds));

  function pick({id}: {id: string}) {
    if (id === currentUserId) {
      start([id]);
    } else {
      findNext();
      toggle(id);
    }
  }

  return (
    <BusyScreen isBusy={isStarting} testID='create_direct_message.screen'>
      <SearchBar {...field} containerStyle={styles.field} testID='create_direct_message.search_bar' />
      <ServerUserList
        term={term}
        selectedIds={selectedIds}
        handleSelectProfile={pick}
        fetchFunction={(page) => fetchPeople(server.serverUrl, page, teamId)}
        searchFunction={(text) => searchPeople(server.serverUrl, text, teamId)}
        createFilter={usernamesFirst(selectedIds.size > 0 ? currentUserId : undefined)}
        location={Screens.CREATE_DIRECT_MESSAGE}
        testID='create_direct_message.user_list'
      />
      <SelectedUsers
        selectedIds={selectedIds}
        maxUsers={MAX_USERS_IN_GM}
        onRemove={toggle}
        onPress={() => start([...selectedIds])}
        buttonIcon='forum-outline'
        buttonText={intl.formatMessage({
          id: 'mobile.create_direct_message.start',
          defaultMessage: 'Start Conversation',
        })}
        showToast={showToast}
        setShowToast={setShowToast}
        toastIcon='check'
        toastMessage={intl.formatMessage(
          {
            id: 'mobile.create_direct_message.max_limit_reached',
            defaultMessage: 'Group messages are limited to {maxCount} members',
          },
          {maxCount: MAX_USERS_IN_GM},
        )}
        testID='create_direct_message.selected_users'
      />
    </BusyScreen>
  );
}

const styles = StyleSheet.create({
  field: {margin: 12},
});
