/*
 * Runs the commands of a practice app against a signed-in test server and follows each from the
 * typed text to the request the server receives, the post that shows the answer, or the error
 * text. Most tests start from `withTasks`, which signs in, loads the bindings and resets the
 * server before the first command runs. The last test asks for completions instead, and compares
 * the whole text that each suggestion would leave behind.
 */
import {eventually} from '@test/eventually';
import {signedInServer} from '@test/signed_in_server';

import {PostTypes} from '@/constants/post';
import {getIntlShape} from '@/utils/intl';

import {refreshAppBindings} from './bindings';
import {suggestContinuations} from './command/suggestions';
import {executeAppCommand} from './commands';

const intl = getIntlShape('en');

/** Alice's server has the practice app for tasks. */
async function withTasks() {
  const signedIn = await signedInServer({config: {FeatureFlagAppsEnabled: 'true'}, currentChannelId: 'channel'});
  const {serverUrl, database, server} = signedIn;
  await refreshAppBindings(serverUrl);
  server.reset();
  // `suggestContinuations` uses the whole place. `executeAppCommand` takes only the server,
  // channel and thread from it, and finds the database and team by itself.
  const place = {serverUrl, database, intl, channelId: 'channel', teamId: 'team', rootId: ''};
  return {...signedIn, place, run: (text: string) => executeAppCommand(place, text, intl)};
}

test('a command is sent with the values that its texts stand for', async () => {
  const {server, run} = await withTasks();
  const line = '/task create --assignee @Bob --topics [calls, `customer care`] --urgent Buy "milk"';
  expect(await run(line)).toEqual({});
  expect(server.received.at(-1)?.body).toMatchObject({
    path: '/create',
    context: {app_id: 'tasks', location: '/command/task/create', channel_id: 'channel', team_id: 'team'},
    raw_command: line,
    values: {
      title: 'Buy "milk"',
      assignee: {label: 'bob', value: 'other'},
      priority: {label: 'Normal', value: 'normal'},
      topics: [{value: 'calls'}, {value: 'customer care'}],
      urgent: true,
    },
  });
});

test('a command can be sent before its channel or thread has heard of it', async () => {
  // `withTasks` is not used here, because it would load the bindings first. The command has to
  // fetch them on its own, once for a channel (`rootId` empty) and once for a thread.
  const {serverUrl} = await signedInServer({config: {FeatureFlagAppsEnabled: 'true'}, currentChannelId: 'channel'});
  for (const rootId of ['', 'root']) {
    expect(await executeAppCommand({serverUrl, channelId: 'channel', rootId}, '/task list', intl)).toEqual({});
  }
});

test('what a command answers shows in its channel', async () => {
  const {database, run} = await withTasks();
  expect(await run('/task list')).toEqual({});
  // `run` returns before the answer has been handled, so the post may not be stored yet and has to
  // be waited for.
  await eventually(async () => {
    const shown = await database.table('Post').where({type: PostTypes.EPHEMERAL}).fetch();
    expect(shown.map(({channelId, message}) => [channelId, message])).toEqual([
      ['channel', 'There are no tasks in this channel.'],
    ]);
  });
});

test('a form that only its app knows is asked for once', async () => {
  const {server, run} = await withTasks();
  await run('/task meet --place office Plans');
  await run('/task meet Plans');
  // Requests whose body has no `path` give undefined here and are filtered out below, which leaves
  // only the calls to the app.
  const paths = server.received.map(({body}) => (body as {path?: string} | undefined)?.path);
  // The first command fetches the form from `/meeting` and then submits it. The second goes
  // straight to `/meeting/plan`, which shows that the fetched form was kept.
  expect(paths.filter(Boolean)).toEqual(['/meeting', '/meeting/plan', '/meeting/plan']);
});

test('what is wrong with a command is told, by the app itself too', async () => {
  const {run} = await withTasks();
  // The cases fail at different stages: the texts with `Parsing error` come from the parser,
  // `title` is missed only after parsing has succeeded, and the last two lines are well-formed
  // commands that the app itself turns down.
  const cases = [
    ['/task', 'Parsing error: You must select a subcommand.'],
    ['/task create', 'Required fields missing: `title`.'],
    ['/task create --assignee nobody Buy milk', 'Unknown user for field `assignee`: `nobody`.\n'],
    ['/task create --priority High Buy milk', 'Unknown option for field `priority`: `High`.\n'],
    ['/task create --topics [a, a] Buy milk', 'Option repeated for field `topics`: `a`.\n'],
    ['/task create --what Buy milk', 'Parsing error: Command does not accept flag `what`.'],
    ['/task create a', 'The task was not added.\nPlease say a little more.'],
    ['/task clear', 'Only an administrator may remove all tasks.'],
  ];
  for (const [line, error] of cases) {
    // A trailing space or newline must not change the outcome, since the end of the line is
    // trimmed before parsing. The text is part of the comparison so that a failure names the
    // variant.
    for (const text of [line, `${line} `, `${line}\n`]) {
      expect([text, await run(text)]).toEqual([text, {error}]);
    }
  }
});

test('any other text is left to the server', async () => {
  const {run} = await withTasks();
  // `/tasks` begins like `/task` but is another word. The two long texts have about 16,000
  // characters each, one as a single word and one as thousands of short ones, and must also come
  // back as undefined rather than as an error.
  for (const text of ['/echo hello', '/tasks', `/${'a'.repeat(16_000)}`, `/${'a '.repeat(8000)}`]) {
    expect(await run(text)).toBeUndefined();
  }
});

test('a command completes itself, down to each flag and value', async () => {
  const {place} = await withTasks();
  const cases: [line: string, completions: string[]][] = [
    ['/task c', ['task create', 'task clear']],
    ['/task zz', ['task zz']],
    [
      '/task create ',
      ['--title', '--assignee', '--priority', '--topics', '--urgent'].map((flag) => `task create ${flag}`),
    ],
    ['/task create -p', ['task create --priority']],
    ['/task create \u2014p', ['task create \u2014priority']],
    ['/task create --urgent ', ['task create --urgent true', 'task create --urgent false']],
    ['/task create --priority n', ['task create --priority normal']],
    ['/task create --priority "h', ['task create --priority "high"']],
    ['/task create --priority zz', ['task create --priority zz']],
    ['/task create --assignee @bo', ['task create --assignee @bob']],
    [
      '/task create --topics ',
      ['[', 'calls', '`customer care`', 'files', 'messages', 'search'].map((value) => `task create --topics ${value}`),
    ],
    ['/task create --topics [se', ['task create --topics [search']],
    ['/task create --topics [search ', ['task create --topics [search,', 'task create --topics [search]']],
    ['/task create Ask @bo', ['task create Ask @bob']],
    ['/task create Ask @nobody', ['task create Ask @nobody']],
    ['/task create Ask', ['task create Ask']],
    ['/task create --what x', ['task create --what x']],
    ['/task list ', []],
  ];
  for (const [line, completions] of cases) {
    const suggestions = await suggestContinuations(place, line);
    // Arrays are compared in order, so this also fixes the order in which suggestions are listed.
    expect([line, suggestions.map(({Complete}) => Complete)]).toEqual([line, completions]);
  }
});
