import {createRun, enableRuns, type Run} from '@chat_server/state/run';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {orThrow} from '@/actions/frame';

import {addChecklistItem} from './item_actions';
import {createTactoraRun, fetchTactoraRun, postStatusUpdate} from './run_actions';

type Creation = {
  what: string;
  request: RegExp;
  make: (serverUrl: string, run: Run) => Promise<object>;
  count: (server: SignedInServer['server'], run: Run) => number;
};

const PLACE = {user_id: 'user', channel_id: 'channel', team_id: 'team'};

const CREATIONS: Creation[] = [
  {
    what: 'task',
    request: /^POST .*add$/,
    make: (url, run) => addChecklistItem(url, run.id, run.checklists[0].id, {title: 'Pack'}),
    count: (_server, run) => run.checklists[0].items.length,
  },
  {
    what: 'status update',
    request: /^POST .*update-status-dialog$/,
    make: (url, run) => postStatusUpdate(url, run.id, {message: 'On time', finishRun: false}, PLACE),
    count: (_server, run) => run.status_posts.length,
  },
  {
    what: 'checklist',
    request: /^POST .*runs$/,
    make: (url) =>
      createTactoraRun(url, {tactoraId: '', teamId: 'team', name: 'Move', description: '', channelId: 'channel'}),
    count: ({state}) => state.runs.all().length - 1,
  },
];

/** The run already has a similar entry of each kind, which must not be taken for the new one. */
async function runWithOneOfEach({request: _request, make, count}: Creation) {
  let run!: Run;
  const {serverUrl, server} = await signedInServer({
    prepare: ({state}) => {
      enableRuns(state);
      const fields = {name: 'Release', channel_id: 'channel', team_id: 'team', owner_user_id: 'user'};
      run = createRun(state, fields, [{title: 'Before', items: []}]);
    },
  });
  orThrow(await fetchTactoraRun(serverUrl, run.id));
  orThrow(await make(serverUrl, run));
  return {server, make: () => make(serverUrl, run), count: () => count(server, run)};
}

test.each(CREATIONS)('a $what that was made is no failure, although its answer is lost', async (creation) => {
  const {server, make, count} = await runWithOneOfEach(creation);
  server.loseAnswer(creation.request);
  expect(await make()).not.toHaveProperty('error');
  expect(count()).toBe(2);
});

describe.each(CREATIONS)('after a failure, the $what is there once', (creation) => {
  test.each(['loseAnswer', 'drop'] as const)('when the line broke by %s', async (fault) => {
    const {server, make, count} = await runWithOneOfEach(creation);
    // From that request on, all others are refused. After a broken connection, the app would retry them for seconds.
    let isBroken = false;
    server.answerWith(403, () => isBroken);
    server[fault]((request) => (isBroken ||= creation.request.test(`${request.method} ${request.path}`)), {times: 1});
    expect(await make()).toHaveProperty('error');
    server.reset();
    expect(await make()).not.toHaveProperty('error');
    expect(count()).toBe(2);
    expect(await make()).not.toHaveProperty('error');
    expect(count()).toBe(3);
  });
});
