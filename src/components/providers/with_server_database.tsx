import {type ComponentType, useLayoutEffect, useState} from 'react';

import {MarkdownSettingsProvider} from '@/components/markdown/settings';
import {findServerDatabase} from '@/database/manager/open_databases';
import type {ServersModel} from '@/database/models/app/servers';
import {latestOf, subscribeActiveServers} from '@/database/queries/servers';
import {type Server, ServerContext} from '@/database/server_context';

import {ThemeProvider} from './theme_provider';
import {UserLocaleProvider} from './user_locale_provider';

type ShownServer = Server & {
  /** A new key builds all screens anew, so that none keeps state or observers of the previous database. */
  key: string;
};

/**
 * Draws the component with the database, language and theme of the active server; nothing while no server is active.
 */
export function withServerDatabase<Props extends object>(Component: ComponentType<Props>): ComponentType<Props> {
  return function WithServerDatabase(props: Props) {
    const server = useActiveServer();
    if (!server) {
      return null;
    }
    return (
      <UserLocaleProvider key={server.key} serverUrl={server.serverUrl} database={server.database}>
        <ServerContext value={server}>
          <ThemeProvider database={server.database}>
            <MarkdownSettingsProvider>
              <Component {...props} />
            </MarkdownSettingsProvider>
          </ThemeProvider>
        </ServerContext>
      </UserLocaleProvider>
    );
  };
}

function useActiveServer() {
  const [shown, setShown] = useState<ShownServer>();
  useLayoutEffect(() => {
    const subscription = subscribeActiveServers((servers) => {
      const latest = latestOf(servers);
      // The previous server's screens stay until the database of the new one is open.
      setShown((before) => latest && (toShown(latest) ?? before));
    });
    return () => subscription?.unsubscribe();
  }, []);
  return shown;
}

function toShown({url, displayName, persistenceFlag}: ServersModel): ShownServer | undefined {
  const database = findServerDatabase(url);
  const key = persistenceFlag === 'zero-persistence' ? `${url}.mem` : url;
  return database && {key, serverUrl: url, displayName, database};
}
