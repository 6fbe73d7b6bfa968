import {signedInServer} from '@test/signed_in_server';

import {AGENTS_TABLES} from '@/constants/database';

import {fetchAgents} from './agent_list';
import {fetchAIBots, fetchAIThreads} from './chats';

const {AI_BOT, AI_THREAD} = AGENTS_TABLES;

const BOT = {id: 'ada', username: 'ada', displayName: 'Ada', lastIconUpdate: 0, dmChannelId: ''};

test.each([
  [
    [{id: 'a'}, {id: 'own', root_post_id: 'b'}, {id: 'no-root', root_post_id: ''}, {}, null],
    ['a', 'b'],
  ],
  [[{id: 'b'}], ['b']],
  [null, []],
])('of the conversations %j, %j are kept, and earlier ones go', async (body, kept) => {
  const {serverUrl, database, server} = await signedInServer();
  server.answerWith(200, '/ai_threads', {times: 1, body: [{id: 'a'}, {id: 'earlier'}]});
  await fetchAIThreads(serverUrl);
  server.answerWith(200, '/ai_threads', {body});
  await fetchAIThreads(serverUrl);
  expect((await database.table(AI_THREAD).fetchIds()).sort()).toEqual(kept);
});

test.each([
  [{bots: [{...BOT, id: 'bo'}, null]}, ['bo']],
  [{bots: null}, []],
  [{searchEnabled: true}, ['ada']],
])('after the answer %j the agents are %j', async (body, kept) => {
  const {serverUrl, database, server} = await signedInServer();
  server.answerWith(200, '/ai_bots', {times: 1, body: {bots: [BOT]}});
  await fetchAIBots(serverUrl);
  server.answerWith(200, '/ai_bots', {body});
  await fetchAIBots(serverUrl);
  expect(await database.table(AI_BOT).fetchIds()).toEqual(kept);
});

test('agents that cannot be addressed are left out of those that rewrite', async () => {
  const {serverUrl, server} = await signedInServer();
  const ada = {id: 'ada', username: 'ada', displayName: '', service_type: '', is_default: false};
  server.answerWith(200, /agents$/, {body: [null, {id: 'bo'}, {id: 'ada', username: 'ada', displayName: {}}]});
  expect(await fetchAgents(serverUrl)).toEqual({agents: [ada]});
});
