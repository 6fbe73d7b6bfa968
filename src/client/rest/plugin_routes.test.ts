import {type ScriptedServer, startScriptedServer} from '@test/scripted_server';

import {NetworkManager} from '@/client/network_manager';

import type {Client} from './index';

type Case = [request: string, call: (client: Client) => Promise<unknown>, body?: unknown];

const AI = '/plugins/tavrinelle-ai';
const APPS = '/plugins/com.tavrinelle.apps/api/v1';
const RUNS = '/plugins/tactoras/api/v0/runs';
const ITEM = `${RUNS}/r/checklists/1/item/2`;
const DIALOG = {user_id: 'u', channel_id: 'c', team_id: 't'};
const SUBMISSION = {type: 'dialog_submission', callback_id: '', state: '', cancelled: false, ...DIALOG};

let server: ScriptedServer;
let client: Client;

beforeEach(async () => {
  server = await startScriptedServer();
  client = await NetworkManager.makeClient(server.url, 'token');
});
afterEach(() => server.stop());

test.each<Case>([
  ['GET /api/v4/agents', (c) => c.getAgents()],
  ['GET /api/v4/agents/status', (c) => c.getAgentsStatus()],
  [
    'POST /api/v4/posts/rewrite',
    (c) => c.getRewrittenMessage({message: 'm', action: 'custom', customPrompt: 'p', agentId: 'a'}),
    {agent_id: 'a', message: 'm', action: 'custom', custom_prompt: 'p'},
  ],
  [`GET ${AI}/ai_bots`, (c) => c.getAIBots()],
  [`GET ${AI}/ai_threads`, (c) => c.getAIThreads()],
  [`GET ${AI}/conversations/a%3Fb`, (c) => c.getConversation('a?b')],
  [
    `POST ${AI}/channel/c/analyze?botUsername=b`,
    (c) => c.doChannelAnalysis('c', 'sum', 'b', {days: 7}),
    {analysis_type: 'sum', days: 7},
  ],
  [`POST ${AI}/post/p/stop`, (c) => c.stopGeneration('p')],
  [`POST ${AI}/post/p/regenerate`, (c) => c.regenerateResponse('p')],
  [`POST ${AI}/post/p/loop_in_agent?botUsername=a%20b`, (c) => c.doLoopInAgent('p', 'a b')],
  [`GET ${AI}/post/p/tool_call_private`, (c) => c.getToolCallPrivate('p')],
  [`GET ${AI}/post/p/tool_result_private`, (c) => c.getToolResultPrivate('p')],
  [`POST ${AI}/post/p/tool_call`, (c) => c.submitToolApproval('p', ['t']), {accepted_tool_ids: ['t']}],
  [`POST ${AI}/post/p/tool_result`, (c) => c.submitToolResult('p', []), {accepted_tool_ids: []}],

  [
    `POST ${APPS}/call`,
    (c) => c.executeAppCall({path: '/p', context: {app_id: 'a'}}, true),
    {path: '/p', context: {app_id: 'a', user_agent: 'mobile', track_as_submit: true}},
  ],
  [`GET ${APPS}/bindings?user_id=u&channel_id=c&team_id=t&user_agent=mobile`, (c) => c.getAppsBindings('u', 'c', 't')],

  ['GET /plugins/tactoras/api/v0/tactoras?team_id=t&page=0', (c) => c.fetchTactoras({team_id: 't', page: 0})],
  [
    `GET ${RUNS}?page=0&statuses=Finished&sort=create_at`,
    (c) => c.fetchTactoraRuns({page: 0, statuses: ['Finished'], sort: 'create_at'}),
  ],
  [`GET ${RUNS}/r`, (c) => c.fetchTactoraRun('r')],
  [`GET ${RUNS}/r/metadata`, (c) => c.fetchTactoraRunMetadata('r')],
  [
    `POST ${RUNS}`,
    (c) => c.createTactoraRun('p', 'u', 't', 'n', 'd', 'c'),
    {tactora_id: 'p', owner_user_id: 'u', team_id: 't', name: 'n', description: 'd', channel_id: 'c'},
  ],
  [`PATCH ${RUNS}/r`, (c) => c.patchTactoraRun('r', {name: 'n'}), {name: 'n'}],
  [`POST ${RUNS}/r/owner`, (c) => c.setOwner('r', 'u'), {owner_id: 'u'}],
  [`PUT ${RUNS}/r/finish`, (c) => c.finishRun('r'), {}],
  [
    `POST ${RUNS}/r/update-status-dialog`,
    (c) => c.postStatusUpdate('r', {message: 'm', reminder: 86400, finishRun: false}, DIALOG),
    {...SUBMISSION, submission: {message: 'm', reminder: '86400', finish_run: false}},
  ],
  [
    `POST ${RUNS}/r/update-status-dialog`,
    (c) => c.postStatusUpdate('r', {message: 'm', finishRun: true}, DIALOG),
    {...SUBMISSION, submission: {message: 'm', reminder: '', finish_run: true}},
  ],
  [`PUT ${RUNS}/r/checklists/1/rename`, (c) => c.renameChecklist('r', 1, 't'), {title: 't'}],
  [`POST ${RUNS}/r/checklists/1/add`, (c) => c.addChecklistItem('r', 1, {title: 't'}), {title: 't'}],
  [`PUT ${ITEM}`, (c) => c.updateChecklistItem('r', 1, 2, {title: 't'}), {title: 't'}],
  [`DELETE ${ITEM}`, (c) => c.deleteChecklistItem('r', 1, 2)],
  [`PUT ${ITEM}/state`, (c) => c.setChecklistItemState('r', 1, 2, ''), {new_state: ''}],
  [`PUT ${ITEM}/skip`, (c) => c.skipChecklistItem('r', 1, 2)],
  [`PUT ${ITEM}/restore`, (c) => c.restoreChecklistItem('r', 1, 2)],
  [`PUT ${ITEM}/assignee`, (c) => c.setAssignee('r', 1, 2, ''), {assignee_id: ''}],
  [`PUT ${ITEM}/duedate`, (c) => c.setDueDate('r', 1, 2, 5), {due_date: 5}],
  [`PUT ${ITEM}/command`, (c) => c.setChecklistItemCommand('r', 1, 2, '/x'), {command: '/x'}],
  [`POST ${ITEM}/run`, (c) => c.runChecklistItemSlashCommand('r', 1, 2)],
  [`GET ${RUNS}/r/property_fields`, (c) => c.fetchRunPropertyFields('r', 0)],
  [`GET ${RUNS}/r/property_values?updated_since=5`, (c) => c.fetchRunPropertyValues('r', 5)],
  [
    `PUT ${RUNS}/r/property_fields/f/value`,
    (c) => c.setRunPropertyValue('r', 'f', 'a,,b', 'multiselect'),
    {value: ['a', 'b']},
  ],
  [`PUT ${RUNS}/r/property_fields/f/value`, (c) => c.setRunPropertyValue('r', 'f', 'a,,b', 'text'), {value: 'a,,b'}],
])('%s', async (...[request, call, body]) => {
  await call(client);
  const sent = server.received.map((each) => [
    `${each.method} ${each.url}`,
    each.body ? JSON.parse(each.body) : undefined,
  ]);
  expect(sent).toEqual([[request, body]]);
});

test.each<{name: string; call: Case[1]; answer?: unknown; result: unknown}>([
  {name: 'agents as a list', call: (c) => c.getAgents(), answer: [{id: 'a'}], result: [{id: 'a'}]},
  {name: 'agents in a record', call: (c) => c.getAgents(), answer: {agents: [{id: 'a'}]}, result: [{id: 'a'}]},
  {name: 'no agents', call: (c) => c.getAgents(), result: []},
  {
    name: 'a rewritten text',
    call: (c) => c.getRewrittenMessage({message: 'm', action: 'shorten'}),
    answer: {rewritten_text: 'new'},
    result: 'new',
  },
  {name: 'no fields', call: (c) => c.fetchRunPropertyFields('r'), answer: null, result: []},
  {
    name: 'no runs',
    call: (c) => c.fetchTactoraRuns({}),
    result: {items: [], total_count: 0, page_count: 0, has_more: false},
  },
])('an answer with $name gives $result', async ({call, answer, result}) => {
  server.replyWith({body: answer});
  expect(await call(client)).toEqual(result);
});

test("an id from somebody's post cannot choose the route", async () => {
  await expect(client.getConversation('../../../api/v4/users/me')).rejects.toThrow();
  expect(server.received).toEqual([]);
});

test('deleting a task is not repeated when its answer is lost, since that would delete the next one', async () => {
  server.replyWith('drop');
  await expect(client.deleteChecklistItem('r', 1, 2)).rejects.toThrow();
  expect(server.received).toHaveLength(1);
});
