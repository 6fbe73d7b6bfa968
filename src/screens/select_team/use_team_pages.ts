import {useRef, useState} from 'react';

import {fetchTeamsForComponent} from '@/actions/remote/team';
import {queryMyTeams} from '@/database/queries/team';
import {useServer} from '@/database/server_context';
import type {RawTeam} from '@/types/team';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';

/** The server's teams that the user could join, page by page. */
export function useTeamPages() {
  const {serverUrl, database} = useServer();
  const [teams, setTeams] = useState<RawTeam[]>([]);
  const [loading, setLoading] = useState(true);
  const [hasFailed, setHasFailed] = useState(false);
  const next = useRef({page: 0, hasMore: true});
  const isBusy = useRef(false);

  async function load() {
    isBusy.current = true;
    setLoading(true);
    const myTeams = await queryMyTeams(database).fetch();
    const found = await fetchTeamsForComponent(serverUrl, next.current.page, new Set(myTeams.map(({id}) => id)));
    next.current = found;
    setTeams((before) => [...before, ...found.teams]);
    setHasFailed(Boolean(found.hasFailed));
    setLoading(false);
    isBusy.current = false;
  }

  function loadMore() {
    if (next.current.hasMore && !isBusy.current) {
      startDetached(load(), 'Loading teams');
    }
  }

  useDidMount(loadMore);
  return {teams, loading, hasFailed, loadMore};
}
