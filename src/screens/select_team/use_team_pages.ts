import {useRef, useState} from 'react';

import {fetchTeamsForComponent} from '@/actions/remote/team';
import {queryMyTeams} from '@/database/queries/team';
import {useServer} from '@/database/server_context';
import type {RawTeam} from '@/types/team';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';

/** The server's teams that the user could join, page by page. */
export function useTeamPages(): {teams: RawTeam[]; loading: boolean; loadMore: () => void} {
  const {serverUrl, database} = useServer();
  const [teams, setTeams] = useState<RawTeam[]>([]);
  const [loading, setLoading] = useState(true);
  const next = useRef({page: 0, hasMore: true});
  const isBusy = useRef(false);

  /** Pages of only archived teams add nothing to scroll by, so they are passed over. */
  async function fetchNextTeams(joinedIds: ReadonlySet<string>): Promise<RawTeam[]> {
    const fetched = await fetchTeamsForComponent(serverUrl, next.current.page, joinedIds);
    next.current = fetched;
    const living = fetched.teams.filter((team) => team.delete_at === 0);
    return living.length === 0 && fetched.hasMore ? fetchNextTeams(joinedIds) : living;
  }

  async function load() {
    isBusy.current = true;
    setLoading(true);
    const myTeams = await queryMyTeams(database).fetch();
    const found = await fetchNextTeams(new Set(myTeams.map(({id}) => id)));
    setTeams((before) => [...before, ...found]);
    setLoading(false);
    isBusy.current = false;
  }

  function loadMore() {
    if (next.current.hasMore && !isBusy.current) {
      startDetached(load(), 'Loading teams');
    }
  }

  useDidMount(loadMore);
  return {teams, loading, loadMore};
}
