import {QX_TABLES} from '@/constants/database';
import {preciseNow} from '@/platform/time';

import {BaseDataOperator, type HandlerArgs} from './base';
import {collectModels} from './models';
import {prepareDeletes, prepareRecords} from './pipeline';
import {type IdValue, transformValueRecord} from './value';

const {CONFIG, SYSTEM} = QX_TABLES.SERVER;

type ConfigValue = IdValue<string | undefined>;

/** The handlers of the tables that belong to no single subject. */
export class ServerDataOperatorBase extends BaseDataOperator {
  /** Scheduled posts that have gone: an older list may name them. Kept apart, since a post may have the same id. */
  protected readonly deletedScheduledPostIds = new Set<string>();
  private readonly deletedPostIds = new Set<string>();
  private readonly repliesCountedAt = new Map<string, number>();

  /** From now on these posts and their threads are not stored again: an answer may be older than the deletion. */
  noteDeletedPosts(ids: readonly string[]) {
    ids.forEach((id) => this.deletedPostIds.add(id));
  }

  /** A reply counts as deleted when its root post is. */
  isPostDeleted({id, root_id = ''}: {id: string; root_id?: string}): boolean {
    return this.deletedPostIds.has(id) || this.deletedPostIds.has(root_id);
  }

  /** Notes that the replies of these threads are counted now: the answer to an earlier request has an older count. */
  noteRepliesCounted(threadIds: readonly string[]) {
    threadIds.forEach((id) => this.repliesCountedAt.set(id, preciseNow()));
  }

  haveRepliesBeenCountedSince(threadId: string, time: number): boolean {
    return (this.repliesCountedAt.get(threadId) ?? 0) >= time;
  }

  handleSystem({systems, prepareRecordsOnly}: HandlerArgs<'systems', IdValue>) {
    return this.handleRecords('handleSystem', {systems}, prepareRecordsOnly, {
      tableName: SYSTEM,
      transformer: transformValueRecord,
    });
  }

  handleConfigs({
    configs = [],
    configsToDelete = [],
    prepareRecordsOnly,
  }: HandlerArgs<'configs', ConfigValue> & {configsToDelete?: ReadonlyArray<{id: string}>}) {
    const {database} = this;
    const changes = collectModels(database, [
      prepareRecords(database, {tableName: CONFIG, transformer: transformValueRecord}, configs),
      database
        .table(CONFIG)
        .findAll(configsToDelete.map(({id}) => id))
        .then(prepareDeletes),
    ]);
    return this.finish('handleConfigs', prepareRecordsOnly, changes);
  }
}
