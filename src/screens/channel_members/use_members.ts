import {useRef, useState} from 'react';
import {useIntl} from 'react-intl';

import {fetchChannelMemberships} from '@/actions/remote/channel_member';
import {searchProfiles} from '@/actions/remote/user';
import type {Membership} from '@/components/user/user_list/sections';
import {Events} from '@/constants/events';
import {General} from '@/constants/general';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {getCurrentTeamId} from '@/database/queries/system';
import {useServer, useServerUrl} from '@/database/server_context';
import type {RawUser} from '@/types/user';
import {getCollator} from '@/utils/collator';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {displayUsername} from '@/utils/user';
import {filterProfilesMatchingTerm} from '@/utils/user_search';

/** The channel's active members that match the term. Changes that are made in the profile sheet show at once. */
export function useMembers(channelId: string, term: string) {
  const {locale} = useIntl();
  const {serverUrl, database} = useServer();
  const pages = useMemberPages(channelId);
  const [removedIds, setRemovedIds] = useState<string[]>([]);
  useAppEvent(Events.REMOVE_USER_FROM_CHANNEL, (userId) => setRemovedIds((ids) => [...ids, userId]));

  const search = useDelayedSearch({
    term: term && !pages.isComplete ? term : undefined,
    waitMs: General.SEARCH_TIMEOUT_MILLISECONDS,
    search: async (text) => {
      const options = {team_id: await getCurrentTeamId(database), in_channel_id: channelId, allow_inactive: false};
      const result = await searchProfiles(serverUrl, text.toLowerCase(), options);
      return 'error' in result ? undefined : result.data;
    },
  });

  const {compare} = getCollator(locale);
  const byName = (a: RawUser, b: RawUser) => compare(displayUsername(a, locale), displayUsername(b, locale));
  const profiles = term
    ? filterProfilesMatchingTerm([...pages.users, ...(search.result ?? [])], term).sort(byName)
    : pages.users;
  return {
    profiles: profiles.filter(({id}) => !removedIds.includes(id)),
    channelMembers: pages.members,
    loading: pages.isLoading || search.isLoading,
    fetchMore: pages.fetchMore,
    hasFailed: term ? search.hasFailed : pages.hasFailed,
    retry: term ? search.retry : pages.fetchMore,
  };
}

function useMemberPages(channelId: string) {
  const serverUrl = useServerUrl();
  const [users, setUsers] = useState<RawUser[]>([]);
  const [members, setMembers] = useState<Membership[]>([]);
  const [isComplete, setIsComplete] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const nextPage = useRef(0);
  /** How many members may have moved up into pages that were loaded before, because others have left those. */
  const movedUp = useRef(0);

  async function loadPage(number: number): Promise<boolean> {
    const options = {sort: 'admin', active: true, per_page: PER_PAGE_DEFAULT, page: number};
    const page = await fetchChannelMemberships(serverUrl, channelId, options);
    setHasFailed('error' in page);
    if ('error' in page) {
      return false;
    }
    setUsers((earlier) => [...earlier, ...page.users.filter((user) => !earlier.some(({id}) => id === user.id))]);
    setMembers((earlier) => [...earlier, ...page.members]);
    setIsComplete(page.users.length < PER_PAGE_DEFAULT);
    return true;
  }

  const [load, isLoading] = useOneAtATime(async () => {
    const moved = movedUp.current;
    const first = Math.max(0, nextPage.current - Math.ceil(moved / PER_PAGE_DEFAULT));
    for (let number = first; number <= nextPage.current; number++) {
      if (!(await loadPage(number))) {
        return;
      }
    }
    movedUp.current -= moved;
    nextPage.current++;
  });
  useDidMount(load);

  useAppEvent(Events.REMOVE_USER_FROM_CHANNEL, () => movedUp.current++);
  useAppEvent(Events.MANAGE_USER_CHANGE_ROLE, ({userId, schemeAdmin}) => {
    // Admins come first, so somebody who is no admin any more may go to a later page.
    movedUp.current += schemeAdmin ? 0 : 1;
    setMembers((earlier) => [
      ...earlier.filter((member) => member.user_id !== userId),
      {user_id: userId, scheme_admin: schemeAdmin},
    ]);
  });
  return {users, members, isComplete, isLoading, hasFailed, fetchMore: () => !isComplete && load()};
}
