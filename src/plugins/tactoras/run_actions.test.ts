import {createRun, enableRuns, type Run} from '@chat_server/state/run';
import {signedInServer} from '@test/signed_in_server';

import {orThrow} from '@/actions/frame';
import {TACTORA_TABLES} from '@/constants/database';
import {getMyChannel} from '@/database/queries/channel';

import {getTactoraRunById} from './queries';
import {
  createTactoraRun,
  fetchTactoraRun,
  postStatusUpdate,
  setOwner,
  updateTactoraRun,
  updateTactoraRunPropertyValue,
} from './run_actions';

async function storedRun() {
  let run!: Run;
  const situation = await signedInServer({
    prepare: ({state}) => {
      enableRuns(state);
      const place = {channel_id: 'channel', team_id: 'team', owner_user_id: 'user'};
      run = createRun(state, {name: 'Release', summary: 'Soon', ...place}, []);
      const field = {group_id: '', name: 'Platforms', target_id: run.id, target_type: 'run'};
      run.property_fields = [{id: 'field', type: 'multiselect', create_at: 1, update_at: 1, delete_at: 0, ...field}];
    },
  });
  orThrow(await fetchTactoraRun(situation.serverUrl, run.id));
  return {...situation, run};
}

test.each<[string, (serverUrl: string, runId: string) => Promise<object>, Partial<Run>, object]>([
  ['owner', (url, id) => setOwner(url, id, 'other'), {owner_user_id: 'other'}, {ownerUserId: 'other'}],
  [
    'name alone',
    (url, id) => updateTactoraRun(url, id, {name: 'New'}),
    {name: 'New', summary: 'Soon'},
    {name: 'New', summary: 'Soon'},
  ],
  ['summary', (url, id) => updateTactoraRun(url, id, {name: 'New', summary: ''}), {summary: ''}, {summary: ''}],
])('a change of the %s shows at once', async (_name, change, sent, stored) => {
  const {serverUrl, database, run} = await storedRun();
  expect(await change(serverUrl, run.id)).toEqual({});
  expect(run).toMatchObject(sent);
  expect(await getTactoraRunById(database, run.id)).toMatchObject(stored);
});

test('several choices of an attribute are stored as a list', async () => {
  const {serverUrl, database, run} = await storedRun();
  orThrow(await updateTactoraRunPropertyValue(serverUrl, run.id, 'field', 'a,,b', 'multiselect'));
  expect(run.property_values).toMatchObject([{value: ['a', 'b']}]);
  const values = await database.table(TACTORA_TABLES.TACTORA_RUN_ATTRIBUTE_VALUE).fetch();
  expect(values).toMatchObject([{attributeId: 'field', runId: run.id, value: '["a","b"]'}]);
});

test('a status update is posted, and says when the next one is due', async () => {
  const {serverUrl, server, run} = await storedRun();
  const place = {user_id: 'user', channel_id: 'channel', team_id: 'team'};
  const update = {message: 'On time', reminder: 60, finishRun: true};
  expect(await postStatusUpdate(serverUrl, run.id, update, place)).toEqual({});
  expect(run).toMatchObject({previous_reminder: 60e9, current_status: 'Finished'});
  expect(server.state.postsInChannel.of('channel').at(-1)).toMatchObject({
    type: 'custom_run_update',
    message: 'On time',
  });
});

test('a new run is stored together with the channel that was made for it', async () => {
  const {serverUrl, database} = await storedRun();
  const plan = {tactoraId: '', teamId: 'team', name: 'Move', description: '', createPublicRun: false};
  const {run} = orThrow(await createTactoraRun(serverUrl, plan));
  expect(await getTactoraRunById(database, run.id)).toMatchObject({name: 'Move', ownerUserId: 'user'});
  expect(await getMyChannel(database, run.channel_id)).toBeDefined();
});
