import {type ReactNode, useMemo} from 'react';

import {MarkdownSettingsProvider} from '@/components/markdown/settings';
import {findServerDatabase} from '@/database/manager/open_databases';
import {ServerContext} from '@/database/server_context';

/** Everything inside belongs to this server, whichever is on screen. Draws nothing if its database is not open. */
export function OnServer({serverUrl, children}: {serverUrl: string; children: ReactNode}) {
  const database = findServerDatabase(serverUrl);
  const server = useMemo(() => database && {serverUrl, displayName: '', database}, [serverUrl, database]);
  return server ? (
    <ServerContext value={server}>
      <MarkdownSettingsProvider>{children}</MarkdownSettingsProvider>
    </ServerContext>
  ) : null;
}
