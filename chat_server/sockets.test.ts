/*
 * Checks which events reach which user's websocket, how a client resumes after a break, when the
 * server closes a socket, and what becomes of scheduled posts. Each test starts its own server,
 * connects named users if it needs them, and causes events by websocket actions, HTTP requests or
 * direct changes to the server. The events that a client collected are then compared in order, so
 * an extra, missing or early one fails the test.
 */
import {sendDuePosts} from './state/scheduled_post';
import {clientOf, connect, start} from './test_client';

test('two people write to each other, and a third hears nothing of it', async () => {
  const server = await start();
  server.addUser({username: 'carol'});
  const [alice, bob, carol] = await Promise.all(
    ['alice', 'bob', 'carol'].map((name) => connect(server, server.tokenFor(name))),
  );
  // Awaited before the post is sent, since bob's list below expects typing as number 2 and posted
  // as number 3.
  await alice.act('user_typing', {channel_id: 'channel', parent_id: ''});
  await clientOf(server, 'alice')('POST /posts', {
    channel_id: 'channel',
    message: 'Hello @bob.',
    pending_post_id: 'user:1',
  });

  const heard = await bob.news();
  // Three users come online, yet bob hears one status_change, his own: presence is told to the
  // user alone. In this data alice has the id "user" and bob the id "other".
  expect(heard).toMatchObject([
    {seq: 0, event: 'hello'},
    {seq: 1, event: 'status_change', data: {status: 'online'}},
    {seq: 2, event: 'typing', data: {user_id: 'user'}, broadcast: {channel_id: 'channel'}},
    {seq: 3, event: 'posted', data: {mentions: '["other"]'}},
  ]);
  // The post travels as a JSON string inside the event's data, so it needs a second parse.
  expect(JSON.parse(String(heard[3].data.post))).toMatchObject({message: 'Hello @bob.', pending_post_id: 'user:1'});
  // Alice hears her own post but not her own typing.
  expect((await alice.news()).map(({event}) => event)).toEqual(['hello', 'status_change', 'posted']);
  expect((await carol.news()).map(({event}) => event)).toEqual(['hello', 'status_change']);
});

// The server keeps 128 frames for a connection. Two posts fit, so the numbering goes on at 2; 200
// do not, so the client is greeted anew with number 0 and gets none of the posts.
test.each([
  {name: 'gets what it missed', missed: 2, forget: false, first: {seq: 2, event: 'status_change'}, posts: 2},
  {name: 'starts afresh after missing too much', missed: 200, forget: false, first: {seq: 0, event: 'hello'}, posts: 0},
  {name: 'starts afresh when it was forgotten', missed: 2, forget: true, first: {seq: 0, event: 'hello'}, posts: 0},
])('a client that comes back $name', async ({missed, forget, first, posts}) => {
  const server = await start();
  const token = server.tokenFor('alice');
  const before = await (await connect(server, token)).news();
  // Breaking the socket also takes alice offline. That status_change gets number 2 and is the
  // first event she misses, ahead of bob's posts.
  server.dropSockets({forget});
  Array.from({length: missed}, () => server.as('bob').post('channel', 'meanwhile'));

  // The client has seen numbers 0 and 1, so the length of its list, 2, is the next number it
  // expects.
  const query = `?connection_id=${String(before[0].data.connection_id)}&sequence_number=${before.length}`;
  const after = await (await connect(server, token, query)).news();
  expect(after[0]).toMatchObject(first);
  expect(after.filter(({event}) => event === 'posted')).toHaveLength(posts);
});

test('a wrong token, or a session that has ended, closes the websocket', async () => {
  const server = await start();
  const [stranger, alice] = await Promise.all([connect(server, 'wrong'), connect(server, server.tokenFor('alice'))]);
  server.endSessions('alice');
  // The server looks up a connection's session whenever it offers an event, so this post, if
  // nothing earlier, makes it close alice's socket.
  server.as('bob').post('channel', 'secret');
  await Promise.all([stranger.closed, alice.closed]);
  expect(server.isConnected()).toBe(false);
});

const SIDEBAR = '/users/me/teams/team/channels/categories';
const THREAD = '/users/me/teams/team/threads/post';
/**
 * Used both to save the preference and to delete it. Rows share no server, so the deletion is
 * announced though the test has not saved it first.
 */
const SAVED = [{user_id: 'user', category: 'flagged_post', name: 'post', value: 'true'}];

// Alice sends each request. The last two columns are the names of the events that she and bob then
// hear, in order and joined by spaces; an empty string means that nothing may arrive.
test.each<[line: string, body: unknown, toAlice: string, toBob: string]>([
  [
    'POST /posts',
    {channel_id: 'channel', root_id: 'post', message: '@bob'},
    'posted thread_updated',
    'posted thread_updated',
  ],
  ['POST /posts', {channel_id: 'channel', message: '@carol and @nobody'}, 'posted ephemeral_message', 'posted'],
  ['PUT /posts/post/patch', {message: 'changed'}, 'post_edited', 'post_edited'],
  ['POST /posts/post/pin', undefined, 'post_edited', 'post_edited'],
  ['DELETE /posts/post', undefined, 'post_deleted', 'post_deleted'],
  ['POST /users/me/posts/post/set_unread', {}, 'post_unread', ''],
  ['POST /users/me/posts/post/ack', undefined, 'post_acknowledgement_added', 'post_acknowledgement_added'],
  ['POST /reactions', {user_id: 'user', post_id: 'post', emoji_name: '+1'}, 'reaction_added', 'reaction_added'],
  ['DELETE /users/me/posts/post/reactions/eyes', undefined, 'reaction_removed', 'reaction_removed'],
  [`PUT ${THREAD}/following`, {}, 'thread_follow_changed', ''],
  [`PUT ${THREAD}/read/5`, {}, 'thread_read_changed', ''],
  ['POST /posts/schedule', {channel_id: 'channel', message: 'later', scheduled_at: 9e12}, 'scheduled_post_created', ''],
  ['POST /channels', {team_id: 'team', name: 'new', type: 'O'}, 'channel_created posted', ''],
  ['POST /channels/direct', ['user', 'other'], 'direct_added', 'direct_added'],
  ['POST /channels/group', ['user', 'other', 'carol'], 'group_added', 'group_added'],
  ['PUT /channels/channel/patch', {header: 'new'}, 'channel_updated posted', 'channel_updated posted'],
  ['DELETE /channels/channel', undefined, 'posted channel_deleted', 'posted channel_deleted'],
  ['POST /channels/channel/members', {user_id: 'carol'}, 'user_added posted', 'user_added posted'],
  ['DELETE /channels/channel/members/other', undefined, 'user_removed posted', 'user_removed'],
  ['PUT /channels/channel/members/me/notify_props', {mark_unread: 'mention'}, 'channel_member_updated', ''],
  ['POST /channels/members/me/view', {channel_id: 'channel'}, 'multiple_channels_viewed', ''],
  [
    'POST /channels/channel/bookmarks',
    {type: 'link', display_name: 'A', link_url: 'https://a.example'},
    'channel_bookmark_created',
    'channel_bookmark_created',
  ],
  [`PUT ${SIDEBAR}`, [{id: 'favorites_user_team', channel_ids: ['channel']}], 'sidebar_category_updated', ''],
  ['DELETE /teams/team/members/me', undefined, 'leave_team', 'leave_team posted'],
  ['PUT /users/me/patch', {nickname: 'Al'}, 'user_updated', 'user_updated'],
  ['PUT /users/me/status', {status: 'dnd'}, 'status_change', ''],
  ['PUT /users/me/status/custom', {text: 'Lunch'}, 'user_updated preferences_changed', 'user_updated'],
  ['PUT /users/me/preferences', SAVED, 'preferences_changed', ''],
  ['POST /users/me/preferences/delete', SAVED, 'preferences_deleted', ''],
  ['POST /commands/execute', {channel_id: 'channel', command: '/away'}, 'status_change ephemeral_message', ''],
])('%s is told to those whom it concerns', async (line, body, toAlice, toBob) => {
  const server = await start();
  // The id is fixed because rows name carol by it in paths and bodies.
  server.addUser({id: 'carol', username: 'carol'});
  // Gives the rows a post to change and a reaction to remove. This happens before anybody
  // connects, so no socket hears of it.
  server.as('alice').react(server.addPost({id: 'post', channel_id: 'channel'}).id, 'eyes');
  const sockets = await Promise.all(['alice', 'bob'].map((name) => connect(server, server.tokenFor(name))));
  const heard = () => Promise.all(sockets.map(async ({news}) => (await news()).map(({event}) => event).join(' ')));
  // Takes the greeting and the first status change out of the way: news gives only what has come
  // since it was last asked.
  await heard();

  // Without this check, a refused request would pass in a row that expects bob to hear nothing,
  // and the failure for alice would not show why.
  expect((await clientOf(server, 'alice')(line, body)).status).toBeLessThan(300);
  expect(await heard()).toEqual([toAlice, toBob]);
});

test('a scheduled post goes out when it is due, or tells why it cannot', async () => {
  const server = await start();
  const alice = clientOf(server, 'alice');
  // One of the two channels is archived below, so that a single run meets both a post that can go
  // out and one that cannot.
  for (const channel_id of ['channel', 'town-square']) {
    await alice('POST /posts/schedule', {channel_id, message: 'later', scheduled_at: 9e12});
  }
  await alice('DELETE /channels/channel');
  // 9e12 lies far in the future, so nothing is due by itself. Setting the time to 1 makes both
  // posts due without any waiting.
  server.state.scheduledPosts.all().forEach((post) => Object.assign(post, {scheduled_at: 1}));
  sendDuePosts(server.state);

  expect(server.state.postsInChannel.of('town-square')).toMatchObject([{message: 'later', user_id: 'user'}]);
  // The list must match in length too: the failed post stays with its reason, and the one that
  // went out is gone.
  expect((await alice('GET /posts/scheduled/team/team')).body).toMatchObject({
    team: [{error_code: 'channel_archived'}],
  });
});
