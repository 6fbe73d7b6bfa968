import {QX_TABLES} from '@/constants/database';
import {MINUTE} from '@/constants/durations';
import type {ReactionModel} from '@/database/models/reaction';
import {noneOf, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Editable} from '@/database/records/model';
import type {RawReaction} from '@/types/reaction';
import {ExpiringMap} from '@/utils/expiring_map';
import {oncePer} from '@/utils/functions';

import type {HandlerArgs} from './base';
import {recordsIn, received} from './input';
import {joinIds} from './keys';
import {never, prepareDeletes, prepareRecords, type RecordRules} from './pipeline';
import {ServerDataOperatorBase} from './server_base';

const {REACTION} = QX_TABLES.SERVER;

/** `asOf` is the time of the post's version that has these reactions. */
type ReactionsOfPost = {post_id: string; reactions: readonly RawReaction[]; asOf?: number};

const REACTIONS: RecordRules<typeof REACTION, RawReaction> = {
  tableName: REACTION,
  // The answer to a new reaction and its event arrive together. With generated ids the reaction would count twice.
  rowId: (reaction) => joinIds(reaction.post_id, reaction.user_id, reaction.emoji_name),
  transformer: transformReactionRecord,
  shouldUpdate: never,
};

/**
 * The reactions that were taken back, by row id and time: the same user may react in the same way once more. A server
 * may give that its first time again, so this holds only while older answers can be on their way.
 */
const takenBack = oncePer((_database: Database) => new ExpiringMap<true>(MINUTE));

export class ReactionHandler extends ServerDataOperatorBase {
  /** Each list is all that its post has, unless `skipSync` is set: then reactions are only added. */
  handleReactions({
    postsReactions,
    skipSync = false,
    prepareRecordsOnly,
  }: HandlerArgs<'postsReactions', ReactionsOfPost> & {skipSync?: boolean}) {
    const lists = received('handleReactions', {postsReactions});
    return this.finish('handleReactions', prepareRecordsOnly, prepareReactions(this.database, lists, skipSync));
  }

  /**
   * Deletes reactions that were taken back, for good: a list that the server wrote before does not bring them again.
   */
  async removeReactions(reactions: readonly ReactionModel[]) {
    reactions.forEach(({id, createAt}) => takenBack(this.database).set(`${id} ${createAt}`, true));
    await this.batchRecords(prepareDeletes(reactions), 'removeReactions');
  }
}

/**
 * Prepares the reactions of these posts. Unless `skipSync` is set, a post loses the stored ones that its list does not
 * hold. Those that are newer than the list stay: their events came before this answer.
 */
export async function prepareReactions(database: Database, lists: readonly ReactionsOfPost[], skipSync = false) {
  if (lists.length === 0) {
    return [];
  }
  const reactions = lists.flatMap((list) =>
    recordsIn(list.reactions, REACTION).map((reaction) => ({...reaction, post_id: list.post_id})),
  );
  if (skipSync) {
    return prepareRecords(database, REACTIONS, reactions);
  }
  const times = new Map(lists.map(({post_id, asOf = Infinity}) => [post_id, asOf]));
  const stored = database.table(REACTION).where({postId: oneOf([...times.keys()])});
  const newer = (await stored.fetch()).filter(({postId, createAt}) => createAt > (times.get(postId) ?? Infinity));
  const others = stored.where({id: noneOf(newer.map(({id}) => id))});
  const isLeft = (reaction: RawReaction) =>
    !takenBack(database).get(`${REACTIONS.rowId?.(reaction)} ${reaction.create_at}`);
  return prepareRecords(database, {...REACTIONS, shouldCreate: isLeft}, reactions, others);
}

function transformReactionRecord(row: Editable<ReactionModel>, reaction: RawReaction) {
  row.userId = reaction.user_id;
  row.postId = reaction.post_id;
  row.emojiName = reaction.emoji_name;
  row.createAt = reaction.create_at;
}
