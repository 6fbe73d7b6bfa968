import {useObserved} from '@/database/hooks';
import {observeAllActiveServers} from '@/database/queries/servers';

/** Empty where there is only one server, and nothing to tell apart. */
export function useNameAmongServers(serverUrl: string): string {
  const servers = useObserved(observeAllActiveServers, []) ?? [];
  const displayName = servers.find(({url}) => url === serverUrl)?.displayName || serverUrl;
  return servers.length > 1 ? displayName : '';
}
