import {remoteAction} from '@/actions/frame';
import {fetchMissingProfilesByIds} from '@/actions/remote/user';
import {AGENTS_TABLES} from '@/constants/database';
import type {Database} from '@/database/records/database';
import type {RawAiThread} from '@/types/agent';
import {logError} from '@/utils/log';
import {isRecord} from '@/utils/type_tests';

/** The agents with whom the user can chat. */
export function observeAIBots(database: Database) {
  return database.table(AGENTS_TABLES.AI_BOT).observe(['displayName', 'dmChannelId', 'lastIconUpdate']);
}

/** The user's conversations with agents, the last active one first. */
export function observeAIThreads(database: Database) {
  return database
    .table(AGENTS_TABLES.AI_THREAD)
    .sortBy('updateAt', 'desc')
    .observe(['updateAt', 'replyCount', 'message', 'title']);
}

export function fetchAIBots(serverUrl: string) {
  return remoteAction(
    'fetchAIBots',
    serverUrl,
    async ({client, operator}) => {
      const {bots} = await client.getAIBots();
      // The server sends an empty list as null. When the list is missing, the stored agents stay.
      if (bots !== undefined) {
        const listed = bots?.filter(isRecord) ?? [];
        await operator.handleAIBots({bots: listed, prepareRecordsOnly: false});
        await fetchMissingProfilesByIds(
          serverUrl,
          listed.map(({id}) => id),
        );
      }
      return {};
    },
    {log: logError, logoutCheck: 'off'},
  );
}

export function fetchAIThreads(serverUrl: string) {
  return remoteAction(
    'fetchAIThreads',
    serverUrl,
    async ({client, operator}) => {
      const threads = (await client.getAIThreads())
        .filter(isRecord)
        .map(underRoot)
        .filter(({id}) => id !== '');
      await operator.handleAIThreads({threads, prepareRecordsOnly: false});
      return {};
    },
    {log: logError, logoutCheck: 'off'},
  );
}

/** Fetches agents and conversations for the history. Only a failure to fetch the conversations is reported. */
export async function fetchChats(serverUrl: string) {
  const [, threads] = await Promise.all([fetchAIBots(serverUrl), fetchAIThreads(serverUrl)]);
  return threads;
}

/**
 * Gives a thread the id of its root post. Some versions of the plugin give it an id of its own, and name the root post
 * beside that.
 */
function underRoot(thread: RawAiThread): RawAiThread {
  return {...thread, id: ('root_post_id' in thread ? thread.root_post_id : thread.id) ?? ''};
}
