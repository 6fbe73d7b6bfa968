import {storeChanges} from '@/actions/local/batch';
import type {Client} from '@/client/rest';
import type {ServerDataOperator} from '@/database/operator/server';
import type {RawPropertyValue} from '@/types/property';
import type {RawRunPropertyField, RawTactoraRun} from '@/types/tactora';
import {inOrder} from '@/utils/in_order';

const oneByOne = inOrder();

/**
 * All that brings runs into a server's database goes through here, one piece after another, and asks the server within
 * its turn. So an event that overtakes an answer is stored after it, and never beneath it.
 */
export function inTurn<T>(serverUrl: string, work: () => Promise<T>): Promise<T> {
  return oneByOne([serverUrl], work);
}

/** Whole runs, as the server has them. What they no longer hold is deleted. */
export async function storeRuns(operator: ServerDataOperator, runs: readonly RawTactoraRun[]): Promise<void> {
  if (runs.length > 0) {
    await operator.handleTactoraRun({runs, processChildren: true, prepareRecordsOnly: false});
  }
}

export async function fetchAndStoreRun(
  {client, operator}: {client: Client; operator: ServerDataOperator},
  runId: string,
) {
  const run = await client.fetchTactoraRun(runId);
  await storeRuns(operator, [run]);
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
