/*
 * Stores, replaces and deletes scheduled posts, and puts error codes on stored ones. The action
 * type steers the main handler: a delete action first notes the ids in a set that the base class
 * holds, and a complete list adds a query of the rows it may replace. Both then pass through the
 * same pipeline rules, which ask that set, so its content also affects later calls on the same
 * operator.
 */
import {SCHEDULED_POSTS, type ScheduledPostsActionType} from '@/constants/action_type';
import {QX_TABLES} from '@/constants/database';
import type {ScheduledPostModel} from '@/database/models/scheduled_post';
import {queryScheduledPostsForTeam} from '@/database/queries/scheduled_post';
import {getCurrentTeamId} from '@/database/queries/system';
import {oneOf} from '@/database/records/conditions';
import type {Editable} from '@/database/records/model';
import type {RawScheduledPost} from '@/types/scheduled_post';
import {logWarning} from '@/utils/log';

import type {HandlerArgs, PrepareOption} from './base';
import {recordsIn, setGiven} from './input';
import {prepareRecords, type RecordRules} from './pipeline';
import {ServerDataOperatorBase} from './server_base';

const {SCHEDULED_POST} = QX_TABLES.SERVER;

type ScheduledPostsArgs = HandlerArgs<'scheduledPosts', RawScheduledPost> & {
  actionType: ScheduledPostsActionType;
  /** The team that a complete list is of. If not given, the current one. */
  teamId?: string;
  /** Whether a complete list also holds those of direct and group conversations. */
  includeDirectChannelPosts?: boolean;
  /**
   * The rows that were stored before a complete list was asked for. Only these may be deleted: the list can lack later
   * ones.
   */
  storedBefore?: readonly string[];
};

const RULES: RecordRules<typeof SCHEDULED_POST, RawScheduledPost> = {
  tableName: SCHEDULED_POST,
  transformer: transformSchedulePostsRecord,
  // An equal time is no update: a row stored at 2000 takes a copy of 2001, but not another of
  // 2000. A copy without a time does not update either, as the comparison with undefined is false.
  shouldUpdate: (stored, post) => post.update_at > stored.updateAt,
};

export class ScheduledPostHandler extends ServerDataOperatorBase {
  async handleScheduledPosts({
    actionType,
    scheduledPosts,
    teamId,
    includeDirectChannelPosts = false,
    storedBefore,
    prepareRecordsOnly,
  }: ScheduledPostsArgs) {
    const {database} = this;
    const given = recordsIn(scheduledPosts, SCHEDULED_POST);
    if (actionType === SCHEDULED_POSTS.DELETE_SCHEDULED_POST) {
      // This must come before `prepareRecords`, because `isDeleted` below looks the ids up in this
      // set.
      given.forEach(({id}) => this.deletedScheduledPostIds.add(id));
    }
    // For other actions this stays undefined, so rows that the list lacks are left alone. An empty
    // `storedBefore` still narrows the query, since an empty array is truthy; only leaving it out
    // lifts the limit.
    const completeFor =
      actionType === SCHEDULED_POSTS.RECEIVED_ALL_SCHEDULED_POSTS
        ? queryScheduledPostsForTeam(database, teamId ?? (await getCurrentTeamId(database)), {
            includeDirectChannelPosts,
          }).where(storedBefore ? {id: oneOf(storedBefore)} : {})
        : undefined;
    const rules = {...RULES, isDeleted: ({id}: RawScheduledPost) => this.deletedScheduledPostIds.has(id)};
    const changes = prepareRecords(database, rules, given, completeFor);
    return this.finish('handleScheduledPosts', prepareRecordsOnly, changes);
  }

  /**
   * Stores an error that this device has met. `updateAt` stays, so that the server's next change still counts as newer.
   */
  async handleUpdateScheduledPostErrorCode({
    scheduledPostId,
    errorCode,
    prepareRecordsOnly,
  }: PrepareOption & {scheduledPostId: string; errorCode: string}): Promise<ScheduledPostModel | undefined> {
    const post = await this.database.table(SCHEDULED_POST).where({id: scheduledPostId}).fetchFirst();
    if (!post) {
      logWarning(`Scheduled Post with id ${scheduledPostId} not found in the database`);
      return undefined;
    }
    post.prepareUpdate((row) => {
      row.errorCode = errorCode;
    });
    await this.finish('handleScheduledPostErrorCode', prepareRecordsOnly, [post]);
    return post;
  }
}

function transformSchedulePostsRecord(row: Editable<ScheduledPostModel>, post: RawScheduledPost) {
  const {metadata, priority} = post;
  // A post needs a message or at least one file. The throw costs just this record: the others in
  // the same list are still stored.
  if (!post.message && !metadata?.files?.length) {
    throw new Error('Scheduled post message and files are empty');
  }
  row.channelId = post.channel_id;
  row.rootId = post.root_id;
  row.message = post.message;
  row.files = metadata?.files ?? [];
  // The priority comes beside the metadata but is stored inside it. With neither of the two, the
  // row gets null.
  row.metadata = priority ? {...metadata, priority} : (metadata ?? null);
  row.createAt = post.create_at;
  row.updateAt = post.update_at ?? Date.now();
  row.scheduledAt = post.scheduled_at;
  row.processedAt = post.processed_at ?? 0;
  row.type = post.type ?? '';
  // An empty code becomes null, which `setGiven` passes over, so an error stored on this device
  // outlives a newer copy without one.
  setGiven(row, {errorCode: post.error_code || null});
}
