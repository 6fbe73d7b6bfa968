import {useObserved} from '@/database/hooks';
import {observeAllActiveServers} from '@/database/queries/servers';

/** The server's name, or an empty string when there is only one server. */
export function useNameAmongServers(serverUrl: string): string {
  const servers = useObserved(observeAllActiveServers, []) ?? [];
  const displayName = servers.find(({url}) => url === serverUrl)?.displayName || serverUrl;
  return servers.length > 1 ? displayName : '';
}
