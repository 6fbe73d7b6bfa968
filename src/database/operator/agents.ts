/*
 * Stores AI bots and AI threads through the common path of `handleRecords`, to which a handler
 * gives its list, a table and a transformer. `handleRecords` calls `prepareRecords` without a set
 * of stored rows, and writes unless `prepareRecordsOnly` is true.
 */
import {AGENTS_TABLES} from '@/constants/database';
import type {AiBotModel} from '@/database/models/ai_bot';
import type {AiThreadModel} from '@/database/models/ai_thread';
import type {Editable} from '@/database/records/model';
import type {RawAiBot, RawAiThread} from '@/types/agent';

import type {HandlerArgs} from './base';
import {ServerDataOperatorBase} from './server_base';

export class AgentsHandler extends ServerDataOperatorBase {
  handleAIBots({bots, prepareRecordsOnly}: HandlerArgs<'bots', RawAiBot>) {
    // The list travels as `{bots}` so that its name reaches `received` together with the records.
    return this.handleRecords('handleAIBots', {bots}, prepareRecordsOnly, {
      tableName: AGENTS_TABLES.AI_BOT,
      transformer: transformAiBotRecord,
    });
  }

  handleAIThreads({threads, prepareRecordsOnly}: HandlerArgs<'threads', RawAiThread>) {
    return this.handleRecords('handleAIThreads', {threads}, prepareRecordsOnly, {
      tableName: AGENTS_TABLES.AI_THREAD,
      transformer: transformAiThreadRecord,
    });
  }
}

function transformAiBotRecord(row: Editable<AiBotModel>, bot: RawAiBot) {
  row.displayName = bot.displayName;
  row.username = bot.username;
  row.lastIconUpdate = bot.lastIconUpdate;
  row.dmChannelId = bot.dmChannelId;
  row.channelAccessLevel = bot.channelAccessLevel;
  // `??` replaces null and undefined, while an empty list from the server stays as it is.
  row.channelIds = bot.channelIds ?? [];
  row.userAccessLevel = bot.userAccessLevel;
  row.userIds = bot.userIds ?? [];
  row.teamIds = bot.teamIds ?? [];
}

function transformAiThreadRecord(row: Editable<AiThreadModel>, thread: RawAiThread) {
  row.message = thread.message ?? '';
  row.title = thread.title ?? '';
  row.channelId = thread.channel_id ?? '';
  row.replyCount = thread.reply_count ?? 0;
  // A thread without `update_at` is stored with 0, even over a later stored time.
  row.updateAt = thread.update_at ?? 0;
}
