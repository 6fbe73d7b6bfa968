import {createContext, use} from 'react';

import type {Database} from '@/database/records/database';

export type Server = {serverUrl: string; displayName: string; database: Database};

/** The server whose screens are shown. Sign-in and the share entry have none. */
export const ServerContext = createContext<Server | undefined>(undefined);

export function useServer(): Server {
  const server = use(ServerContext);
  if (!server) {
    throw new Error('useServer was called outside the screens of a server');
  }
  return server;
}

/** Empty outside the screens of a server. */
export function useServerUrl(): string {
  return use(ServerContext)?.serverUrl ?? '';
}

export function useServerDisplayName(): string {
  return use(ServerContext)?.displayName ?? '';
}
