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

const oneByOne = inOrder();

const shownRuns = perServer(() => new Set<string>());

/** Few finished runs stay stored. The one on this screen does, until the screen closes. */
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
 * All that brings runs into a server's database goes through here, one piece after another, and asks the server within
 * its turn. So an event that overtakes an answer is stored after it, and never beneath it.
 */
export function inTurn<T>(serverUrl: string, work: () => Promise<T>): Promise<T> {
  return oneByOne([serverUrl], work);
}

/** Whole runs, as the server has them. What they no longer hold is deleted. */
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
