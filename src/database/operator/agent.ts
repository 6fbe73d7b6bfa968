/*
 * Turns a list of AI bots or AI threads into changes of the operator's database. A handler passes
 * its list through `recordsIn` and gives the result to `prepareRecords` along with the whole
 * stored table; `finish` then writes the changes or just hands them back. The transformers copy
 * one raw record into one row.
 */
import {AGENTS_TABLES} from '@/constants/database';
import type {AiBotModel} from '@/database/models/ai_bot';
import type {AiThreadModel} from '@/database/models/ai_thread';
import type {Editable} from '@/database/records/model';
import type {RawAiBot, RawAiThread} from '@/types/agent';

import type {HandlerArgs} from './base';
import {recordsIn} from './input';
import {prepareRecords} from './pipeline';
import {ServerDataOperatorBase} from './server_base';

const {AI_BOT, AI_THREAD} = AGENTS_TABLES;

/** Each handler takes the complete list: stored rows that it does not name are deleted. */
export class AgentsHandler extends ServerDataOperatorBase {
  handleAIBots({bots, prepareRecordsOnly}: HandlerArgs<'bots', RawAiBot>) {
    const rules = {tableName: AI_BOT, transformer: transformAiBotRecord};
    const listed = recordsIn(bots, AI_BOT);
    // The table in the last argument is what makes the list count as complete. A caller that
    // passes one page of bots would lose the bots of the other pages.
    const changes = prepareRecords(this.database, rules, listed, this.database.table(AI_BOT));
    return this.finish('handleAIBots', prepareRecordsOnly, changes);
  }

  handleAIThreads({threads, prepareRecordsOnly}: HandlerArgs<'threads', RawAiThread>) {
    const rules = {tableName: AI_THREAD, transformer: transformAiThreadRecord};
    const listed = recordsIn(threads, AI_THREAD);
    const changes = prepareRecords(this.database, rules, listed, this.database.table(AI_THREAD));
    return this.finish('handleAIThreads', prepareRecordsOnly, changes);
  }
}

function transformAiBotRecord(row: Editable<AiBotModel>, bot: RawAiBot) {
  row.displayName = bot.displayName;
  row.username = bot.username;
  row.lastIconUpdate = bot.lastIconUpdate;
  row.dmChannelId = bot.dmChannelId;
  row.channelAccessLevel = bot.channelAccessLevel;
  // Missing lists become empty ones, so a bot that comes without `channelIds` loses those stored
  // before.
  row.channelIds = bot.channelIds ?? [];
  row.userAccessLevel = bot.userAccessLevel;
  row.userIds = bot.userIds ?? [];
  row.teamIds = bot.teamIds ?? [];
}

function transformAiThreadRecord(row: Editable<AiThreadModel>, thread: RawAiThread) {
  row.message = thread.message ?? '';
  row.title = thread.title ?? '';
  row.channelId = thread.channel_id ?? '';
  // A missing count overwrites as well: a stored 5 becomes 0.
  row.replyCount = thread.reply_count ?? 0;
  row.updateAt = thread.update_at ?? 0;
}
