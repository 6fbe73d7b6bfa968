import type {Observable} from 'rxjs';

import {saveOwnPreference} from '@/actions/remote/preference';
import {Preferences} from '@/constants/preference';
import {observePreference} from '@/database/queries/preference';
import type {Database} from '@/database/records/database';
import {logWarning} from '@/utils/log';

const PLACE = {category: Preferences.CATEGORIES.AGENTS, name: Preferences.SELECTED_AGENT};

/** The id of the agent that the user chose last, or an empty string. */
export function observeSelectedAgentId(database: Database): Observable<string> {
  return observePreference(database, PLACE.category, PLACE.name);
}

/** Remembers the user's choice on all devices. */
export async function selectAgent(serverUrl: string, agentId: string): Promise<void> {
  const result = await saveOwnPreference(serverUrl, {...PLACE, value: agentId});
  if ('error' in result) {
    logWarning('Failed to persist agent selection', result.error);
  }
}

/** The chosen agent, or else the server's default, or else the first. */
export function resolveSelectedAgent<T extends {id: string; is_default?: boolean}>(
  agents: readonly T[],
  selectedId: string,
): T | undefined {
  return agents.find(({id}) => id === selectedId) ?? agents.find((agent) => agent.is_default) ?? agents[0];
}
