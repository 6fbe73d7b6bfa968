import {useEffect} from 'react';

import {storeChanges} from '@/actions/local/batch';
import type {Client} from '@/client/rest';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import type {ServerDataOperator} from '@/database/operator/server';
import {useServerUrl} from '@/database/server_context';
import type {RawPropertyValue} from '@/types/property';
import type {RawRunPropertyField, RawTactoraRun} from '@/types/tactora';
import {inOrder} from '@/utils/in_order';
import {perServer} from '@/utils/per_server';

const inServerOrder = inOrder();

const shownRuns = perServer(() => new Set<string>());

/** Only few finished runs stay stored. This keeps the one on screen until the screen closes. */
export function useShownRun(runId: string): void {
  const serverUrl = useServerUrl();
  useEffect(() => {
    const shown = shownRuns.get(serverUrl).add(runId);
    return () => void shown.delete(runId);
  }, [serverUrl, runId]);
}

export function getShownRuns(serverUrl: string): ReadonlySet<string> {
  return shownRuns.get(serverUrl);
}

/**
 * Everything that stores runs of a server goes through here, one piece of work after another, including its requests.
 * So an event that arrives before an older answer is stored after it, and cannot be overwritten by it. Neighbours that
 * do not disturb each other can go `together`.
 */
export function inTurn<T>(serverUrl: string, work: () => Promise<T>, options?: {together?: boolean}): Promise<T> {
  return inServerOrder([serverUrl], work, options);
}

/** Stores whole runs as the server has them. Stored checklists and tasks that they no longer contain are deleted. */
export async function storeRuns(serverUrl: string, runs: readonly RawTactoraRun[]): Promise<void> {
  if (runs.length > 0) {
    const {operator} = getServerDatabaseAndOperator(serverUrl);
    const keptIds = shownRuns.get(serverUrl);
    await operator.handleTactoraRun({runs, keptIds, processChildren: true, prepareRecordsOnly: false});
  }
}

export async function fetchAndStoreRun(serverUrl: string, client: Client, runId: string) {
  const run = await client.fetchTactoraRun(runId);
  await storeRuns(serverUrl, [run]);
  return run;
}

export async function storeProperties(
  operator: ServerDataOperator,
  propertyFields: readonly RawRunPropertyField[],
  propertyValues: readonly RawPropertyValue[],
): Promise<void> {
  const prepareRecordsOnly = true;
  const changes = [
    propertyFields.length > 0
      ? operator.handleTactoraRunPropertyField({propertyFields, prepareRecordsOnly})
      : undefined,
    propertyValues.length > 0
      ? operator.handleTactoraRunPropertyValue({propertyValues, prepareRecordsOnly})
      : undefined,
  ];
  await storeChanges(operator, changes, 'storeProperties');
}
