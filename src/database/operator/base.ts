import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';
import {logWarning} from '@/utils/log';

import {type NamedList, received} from './input';
import {type ModelOf, prepareRecords, type RecordRules, type TableName} from './pipeline';

/**
 * Every call has to choose. `true` only prepares the changes, and the caller hands them to `batchRecords` with its own;
 * `false` writes them at once.
 */
export type PrepareOption = {prepareRecordsOnly: boolean};

/** What a handler takes: `HandlerArgs<'roles', RawRole>` is `{roles, prepareRecordsOnly}`. */
export type HandlerArgs<List extends string, Raw> = {[Name in List]?: readonly Raw[]} & PrepareOption;

/** Turns records in the server's shape into changes of one database. */
export class BaseDataOperator {
  constructor(readonly database: Database) {}

  /**
   * Writes all of the changes or none. A failure is logged under `source` and thrown, so that the caller does not go on
   * as if they were stored.
   */
  async batchRecords(models: readonly Model[], source: string): Promise<void> {
    if (models.length === 0) {
      return;
    }
    try {
      await this.database.write(models);
    } catch (error) {
      logWarning('batchRecords error ', source, error);
      throw error;
    }
  }

  /** The whole work of a handler that stores one list in one table. */
  protected handleRecords<N extends TableName, Raw extends object>(
    source: string,
    list: NamedList<Raw>,
    prepareRecordsOnly: boolean,
    rules: RecordRules<N, Raw>,
  ): Promise<Array<ModelOf<N>>> {
    const changes = prepareRecords(this.database, rules, received(source, list));
    return this.finish(source, prepareRecordsOnly, changes);
  }

  /** The last step of every handler. */
  protected async finish<M extends Model>(
    source: string,
    prepareRecordsOnly: boolean,
    preparing: M[] | Promise<M[]>,
  ): Promise<M[]> {
    const models = await preparing;
    if (!prepareRecordsOnly) {
      await this.batchRecords(models, source);
    }
    return models;
  }
}
