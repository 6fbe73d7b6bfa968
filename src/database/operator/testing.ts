/*
 * Gives tests an operator on an empty server database, with helpers that read rows and ids back
 * from that same database and collect the logged lines.
 */
import {emptyServerDatabase} from '@test/server_database';

import {writeLine} from '@/utils/log';

import {type ModelOf, type TableName, tableOf} from './pipeline';
import {ServerDataOperator} from './server';

export const WRITE = {prepareRecordsOnly: false};

/** An operator on an empty database, with what a test asks of it afterwards. */
export async function emptyOperator() {
  const database = await emptyServerDatabase();
  const logged: string[] = [];
  writeLine.fill((_level, line) => logged.push(line));
  const rows = <N extends TableName>(name: N): Promise<Array<ModelOf<N>>> => tableOf(database, name).fetch();
  // Sorted, so that an expectation does not depend on the order of the rows.
  const ids = async (name: TableName) => (await database.table(name).fetchIds()).sort();
  return {database, operator: new ServerDataOperator(database), logged, rows, ids};
}
