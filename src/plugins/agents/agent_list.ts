/*
 * Keeps a list of agents for each server. `fetchAgents` asks the server, turns each entry into an
 * `Agent` or drops it, and puts the result into the store of that server. `useAgents` and
 * `observeHasAgents` read the same store and start no fetch themselves.
 */
import type {Observable} from 'rxjs';

import {requestAction} from '@/actions/frame';
import type {Agent} from '@/types/agent';
import {select} from '@/utils/select';
import {createServerStore} from '@/utils/store';
import {ensureString, isRecord, isString} from '@/utils/type_tests';

const NO_AGENTS: Agent[] = [];

const agentLists = createServerStore(NO_AGENTS);

/** The agents that can rewrite and sum up, as they were last fetched. */
export function useAgents(serverUrl: string): Agent[] {
  return agentLists.of(serverUrl).useValue();
}

/** Whether the server has agents. Chats with them need a newer plugin, too: see `observeIsAgentsEnabled`. */
export function observeHasAgents(serverUrl: string): Observable<boolean> {
  return select(agentLists.of(serverUrl).observe(), (agents) => agents.length > 0);
}

export function fetchAgents(serverUrl: string) {
  return requestAction(
    'fetchAgents',
    serverUrl,
    async (client) => {
      // An unreadable entry becomes an empty list, which `flatMap` drops. If the request throws,
      // `set` is not reached.
      const agents = (await client.getAgents()).flatMap((agent) => readAgent(agent) ?? []);
      agentLists.of(serverUrl).set(agents);
      return {agents};
    },
    {logoutCheck: 'off'},
  );
}

function readAgent(given: unknown): Agent | undefined {
  // Whatever is no record is read as `{}` and so fails the test for an id.
  const {id, username, displayName, service_type, is_default} = isRecord(given) ? given : {};
  return isString(id) && isString(username) && id && username
    ? {
        id,
        username,
        displayName: ensureString(displayName),
        service_type: ensureString(service_type),
        is_default: is_default === true,
      }
    : undefined;
}
