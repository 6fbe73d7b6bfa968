/*
 * Tests the route table as a whole against a small chat with a private channel, an archived one
 * and a deleted post. One table of requests checks the status and error id of refusals. The other
 * two tests walk ROUTES itself, so a route added there is covered without a change here: one looks
 * for leaked secrets and for routes that answer a wrong token, the other sends odd bodies and
 * accepts any status but 500.
 */
import type {ChatServer} from '../server';
import {clientOf, send, start} from '../test_client';
import {ROUTES} from './routes';

const FORBIDDEN = 'api.context.permissions.app_error';
const INVALID = 'api.context.invalid_param.app_error';

/** Alice is not in the private channel, whose post and file are Bob's. */
async function startWithSecrets(): Promise<ChatServer> {
  const server = await start();
  server.addChannel({id: 'private', type: 'P', members: ['bob']});
  server.addChannel({id: 'archived', delete_at: 1});
  // The leak test looks for "classified" and "plan.txt" in the answers, so the private records
  // must keep these words and nothing that Alice may see can contain them.
  server.addFile('plan.txt', 'classified', {id: 'file', user_id: 'other'});
  server.as('bob').post('private', 'classified', {id: 'secret', file_ids: ['file'], is_pinned: true});
  server.as('bob').post('channel', 'hello', {id: 'post'});
  // Written and then deleted, so the id `deleted` belongs to a post that did exist, unlike
  // `unknown`.
  server.as('bob').delete(server.as('bob').post('channel', 'oops', {id: 'deleted'}).id);
  return server;
}

/**
 * Fills the parameters of each route: {postId: 'secret'} turns the segments posts, :postId, thread
 * into posts/secret/thread. A parameter without a value becomes `unknown`, so no route is skipped.
 */
function pathsOf(values: Record<string, string>): string[] {
  return ROUTES.map(({method, segments}) => {
    const filled = segments.map((segment) =>
      segment.startsWith(':') ? (values[segment.slice(1)] ?? 'unknown') : segment,
    );
    return `${method} /${filled.join('/')}`;
  });
}

// The error id tells apart refusals that share a status, such as the many kinds of 400. The Buffer
// holds JSON that breaks off in the middle.
test.each<[line: string, body: unknown, status: number, id: string]>([
  ['GET /nothing', undefined, 404, 'api.context.404.app_error'],
  ['GET /posts/unknown', undefined, 404, 'app.post.get.app_error'],
  ['GET /posts/deleted', undefined, 404, 'app.post.get.app_error'],
  ['GET /posts/%E0', undefined, 400, INVALID],
  ['GET /channels/channel/posts?page=-1', undefined, 400, INVALID],
  ['GET /users/other/preferences', undefined, 403, FORBIDDEN],
  ['POST /posts', Buffer.from('{"channel_id":'), 400, INVALID],
  ['POST /posts', {channel_id: 'channel', message: 7}, 400, INVALID],
  ['POST /posts', {channel_id: 'channel', type: 'system_join_channel'}, 400, INVALID],
  ['POST /posts', {channel_id: 'private', message: 'hi'}, 403, FORBIDDEN],
  ['POST /posts', {channel_id: 'archived', message: 'hi'}, 400, 'api.channel.archived.app_error'],
  ['POST /posts', {channel_id: 'channel', root_id: 'deleted'}, 400, 'api.post.create_post.root_id.app_error'],
  [
    'POST /posts',
    {channel_id: 'channel', message: 'x'.repeat(16_384)},
    400,
    'model.post.is_valid.message_length.app_error',
  ],
  ['PUT /posts/post/patch', {message: 'mine now'}, 403, FORBIDDEN],
  ['DELETE /posts/post', undefined, 403, FORBIDDEN],
  [
    'POST /channels',
    {team_id: 'team', type: 'O', name: 'channel'},
    400,
    'store.sql_channel.save_channel.exists.app_error',
  ],
  ['POST /channels/private/members', {user_id: 'user'}, 403, FORBIDDEN],
  ['DELETE /channels/town-square/members/me', undefined, 400, 'api.channel.default_or_direct.app_error'],
  ['PUT /users/me/patch', {username: 'bob'}, 400, 'app.user.save.username_exists.app_error'],
])('%s is refused (%#)', async (line, body, status, id) => {
  // Each row gets a server of its own, so no row depends on what another has changed.
  const answer = await clientOf(await startWithSecrets(), 'alice')(line, body);
  expect(answer).toMatchObject({status, body: {id, status_code: status}});
});

test('no route shows a private channel to a stranger, nor anything of the chat to a wrong token', async () => {
  const server = await startWithSecrets();
  const token = server.tokenFor('alice');
  const ids = {
    userId: 'other',
    teamId: 'team',
    channelId: 'private',
    postId: 'secret',
    threadId: 'secret',
    fileId: 'file',
  };
  const open = [];
  // The routes are walked twice because those for the caller's own data refuse `other` before they
  // do any work, and `me` gets further. Logging out would end the token that the later lines need,
  // and they would then prove nothing.
  for (const line of [...pathsOf(ids), ...pathsOf({...ids, userId: 'me'})].filter(
    (entry) => !/logout|DELETE .*teams/.test(entry),
  )) {
    // Searches for the secret's own words, so a search that looked beyond Alice's channels would
    // show them.
    const body = {terms: 'classified plan', is_or_search: true, term: ''};
    // The line stands before the answer so that a failure names the route.
    expect(`${line} ${(await send(server, line, {token, body})).bytes.toString()}`).not.toMatch(/classified|plan\.txt/);
    if ((await send(server, line, {token: 'wrong', body})).status === 200) {
      open.push(line.replace(/.* \/api\/v4/, ''));
    }
  }
  // Sets are compared because a path without a user is walked twice. A new route that answers 200
  // to a wrong token fails here until it is added to the list.
  expect(new Set(open)).toEqual(
    new Set(['/system/ping', '/config/client', '/license/client', '/plugins/webapp', '/logs']),
  );
});

// Each body is wrapped in a row of its own, since test.each spreads a row into arguments; [[null,
// 7]] is one body that is a list.
test.each([[undefined], [7], ['text'], [[null, 7]], [{}], [{channel_id: {}, user_id: [], terms: 7, status: null}]])(
  'no route fails on the body %j',
  async (body) => {
    const server = await startWithSecrets();
    // Bob is in the private channel and is made an administrator, so that requests get past the
    // access checks to the code that reads the body.
    server.user('bob').roles = 'system_admin';
    const lines = pathsOf({
      userId: 'me',
      teamId: 'team',
      channelId: 'private',
      postId: 'secret',
      threadId: 'secret',
      fileId: 'file',
    });
    // Routes that delete come last, so that the others still find their records.
    for (const line of lines.sort((a, b) => Number(/DELETE|demote/.test(a)) - Number(/DELETE|demote/.test(b)))) {
      // A fresh token for each line keeps the logout route from cutting off those after it.
      const {status} = await send(server, line, {token: server.tokenFor('bob'), body});
      // Refusals such as 400 and 404 are fine here.
      expect({line, status}).not.toEqual({line, status: 500});
    }
  },
);
