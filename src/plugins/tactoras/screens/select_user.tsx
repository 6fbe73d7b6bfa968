import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {Button} from '@/components/button';
import {SearchBar} from '@/components/search/search_bar';
import {fetchPeople, searchPeople, usernamesFirst} from '@/components/user/user_list/people';
import type {UserListSection} from '@/components/user/user_list/sections';
import {ServerUserList} from '@/components/user/user_list/server_user_list';
import {Screens} from '@/constants/screens';
import {LIST_COLUMN} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observeTeamIdOfChannel} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import {useClose} from '@/managers/navigation/back';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import type {PropsOf} from '@/managers/navigation/screen_props';
import type {RawUser} from '@/types/user';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

const messages = defineMessages({
  noAssignee: {id: 'tactoras.select_user.no_assignee', defaultMessage: 'No Assignee'},
  participants: {id: 'tactoras.select_user.participants', defaultMessage: 'PARTICIPANTS'},
  others: {id: 'tactoras.select_user.not_participants', defaultMessage: 'NOT PARTICIPATING'},
});

type Props = PropsOf<typeof Screens.TACTORA_SELECT_USER>;

/** Picks one member of the team for a run in that channel. */
export function SelectUser({channelId, participantIds, selected}: Props) {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const teamId = useObserved(() => observeTeamIdOfChannel(database, channelId), [database, channelId]);
  const callbacks = useCallbackScreen(Screens.TACTORA_SELECT_USER);
  const close = useClose();
  const [term, setTerm] = useState('');
  const choose = usePreventDoubleTap((apply: () => void) => {
    apply();
    return close();
  });

  function inSections(users: readonly RawUser[]): UserListSection[] {
    const takesPart = ({id}: RawUser) => participantIds.includes(id);
    return [
      {id: intl.formatMessage(messages.participants), data: users.filter(takesPart)},
      {id: intl.formatMessage(messages.others), data: users.filter((user) => !takesPart(user))},
    ]
      .filter(({data}) => data.length > 0)
      .map((section, index) => ({...section, first: index === 0}));
  }

  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={LIST_COLUMN} testID='tactora_select_user.screen'>
      <View style={styles.head}>
        <SearchBar
          value={term}
          onChangeText={setTerm}
          onCancel={() => setTerm('')}
          autoCapitalize='none'
          containerStyle={styles.field}
          testID='selector.search_bar'
        />
        {callbacks?.handleRemove && !term && (
          <Button
            emphasis='link'
            text={intl.formatMessage(messages.noAssignee)}
            onPress={() => choose(() => callbacks.handleRemove?.())}
            testID='tactoras.select_user.no_assignee'
          />
        )}
      </View>
      {teamId && (
        <ServerUserList
          term={term}
          selectedIds={new Set(selected ? [selected] : [])}
          maxSelected={Infinity}
          handleSelectProfile={(user) => choose(() => callbacks?.handleSelect(user))}
          fetchFunction={(page) => fetchPeople(serverUrl, page, teamId)}
          searchFunction={(text) => searchPeople(serverUrl, text, teamId)}
          createFilter={usernamesFirst()}
          customSection={inSections}
          location={Screens.TACTORA_SELECT_USER}
          testID='tactora_select_user.user_list'
        />
      )}
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  head: {flexDirection: 'row', alignItems: 'center', gap: 12, padding: 12},
  field: {flex: 1},
});
