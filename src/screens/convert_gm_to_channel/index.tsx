import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';

import {fetchChannelMemberships} from '@/actions/remote/channel_member';
import {fetchGroupMessageMembersCommonTeams} from '@/actions/remote/direct_channel';
import {Button} from '@/components/button';
import {LoadFailed} from '@/components/states/load_failed';
import {Loading} from '@/components/states/loading';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {PAGE_COLUMN} from '@/constants/view';
import {getCurrentUserId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import {navigateBack} from '@/managers/navigation/navigate';
import {KeyboardAwareScrollView} from '@/platform/keyboard';
import type {RawTeam} from '@/types/team';
import type {RawUser} from '@/types/user';
import {useFetchOnOpen} from '@/utils/hooks/use_fetch_on_open';
import {delay} from '@/utils/promises';
import {removeUserFromList} from '@/utils/user';

import {ConvertGMToChannelForm} from './form';
import {MessageBox} from './message_box';

/** The loading text stays at least this long, because it would otherwise only flicker. */
const LEAST_LOADING_MS = 1200;
const ROOM_ABOVE_KEYBOARD = 96;

const messages = defineMessages({
  loading: {id: 'channel_info.convert_gm_to_channel.loading.footer', defaultMessage: 'Fetching details...'},
  noTeam: {
    id: 'channel_info.convert_gm_to_channel.warning.no_teams.header',
    defaultMessage: 'Unable to convert to a channel because group members are part of different teams',
  },
  noTeamAdvice: {
    id: 'channel_info.convert_gm_to_channel.warning.no_teams.body',
    defaultMessage:
      'Group Message cannot be converted to a channel because members are not a part of the same team. Add all members to a single team to convert this group message to a channel.',
  },
  back: {id: 'generic.back', defaultMessage: 'Back'},
});

export function ConvertGMToChannel({channelId}: {channelId: string}) {
  const footer = useIntl().formatMessage(messages.loading);
  const {group, isLoading, reload} = useGroup(channelId);
  if (!group) {
    return isLoading ? (
      <Loading size='large' footerText={footer} footerTextStyles={styles.footer} containerStyle={styles.loading} />
    ) : (
      <LoadFailed onRetry={reload} />
    );
  }
  return (
    <KeyboardAwareScrollView
      bottomOffset={ROOM_ABOVE_KEYBOARD}
      keyboardShouldPersistTaps='handled'
      contentContainerStyle={styles.column}
      testID='convert_gm_to_channel.screen'
    >
      {group.commonTeams.length > 0 ? (
        <ConvertGMToChannelForm {...group} channelId={channelId} />
      ) : (
        <NoCommonTeamForm />
      )}
    </KeyboardAwareScrollView>
  );
}

function useGroup(channelId: string) {
  const {serverUrl, database} = useServer();
  const [group, setGroup] = useState<{commonTeams: RawTeam[]; others: RawUser[]}>();
  const {isLoading, reload} = useFetchOnOpen(async () => {
    const [common, members, currentUserId] = await Promise.all([
      fetchGroupMessageMembersCommonTeams(serverUrl, channelId),
      fetchChannelMemberships(serverUrl, channelId, {sort: 'admin', active: true, per_page: PER_PAGE_DEFAULT}),
      getCurrentUserId(database),
      delay(LEAST_LOADING_MS),
    ]);
    if (!('error' in common || 'error' in members)) {
      setGroup({commonTeams: common.teams, others: removeUserFromList(currentUserId, members.users)});
    }
  });
  return {group, isLoading, reload};
}

function NoCommonTeamForm() {
  const {formatMessage} = useIntl();
  return (
    <>
      <MessageBox type='danger' header={formatMessage(messages.noTeam)} body={formatMessage(messages.noTeamAdvice)} />
      <Button size='lg' text={formatMessage(messages.back)} onPress={navigateBack} />
    </>
  );
}

const styles = StyleSheet.create({
  loading: {flex: 1, alignItems: 'center', justifyContent: 'center', gap: 24},
  footer: {opacity: 0.56},
  column: {...PAGE_COLUMN, gap: 24, paddingVertical: 24},
});
