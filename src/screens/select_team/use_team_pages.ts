import {fetchTeamsForComponent} from '@/actions/remote/team';
import {useServerUrl} from '@/database/server_context';
import {usePages} from '@/utils/hooks/use_pages';

/** The server's teams that the user could join, page by page. */
export function useTeamPages() {
  const serverUrl = useServerUrl();
  return usePages(async (page) => {
    const result = await fetchTeamsForComponent(serverUrl, page);
    return 'error' in result ? undefined : {items: result.teams, hasMore: result.hasMore};
  });
}
