import {sendDuePosts} from '@chat_server/state/scheduled_post';
import {stopClock} from '@test/clock';
import {signedInServer} from '@test/signed_in_server';

import {DAY, MINUTE, SECOND} from '@/constants/durations';
import {getChannelById} from '@/database/queries/channel';
import {queryScheduledPost, queryScheduledPostsForTeam} from '@/database/queries/scheduled_post';

import {fetchScheduledPosts, updateScheduledPost} from './scheduled_post';
import {createScheduledPost} from './scheduled_post_create';
import {deleteScheduledPost} from './scheduled_post_removal';

const tomorrow = Date.now() + DAY;
const later = {channel_id: 'channel', root_id: '', message: 'later', scheduled_at: tomorrow};

test('a post is scheduled, moved with its files and without its old failure, and deleted', async () => {
  const {serverUrl, database, server} = await signedInServer();
  server.addFile('notes.txt', 'text', {id: 'file'});
  await createScheduledPost(serverUrl, {...later, file_ids: ['file']});
  const [post] = await queryScheduledPost(database, 'channel').fetch();
  await post.update((row) => {
    row.errorCode = 'unable_to_send';
  });

  await updateScheduledPost(serverUrl, post, tomorrow + DAY);
  expect(server.received.at(-1)?.body).toMatchObject({file_ids: ['file']});
  expect([post.scheduledAt, post.errorCode]).toEqual([tomorrow + DAY, '']);
  await deleteScheduledPost(serverUrl, post.id);
  expect(await queryScheduledPost(database, 'channel').fetchCount()).toBe(0);
});

test('a new time leaves the text as another device has changed it since', async () => {
  const {serverUrl, database, server} = await signedInServer();
  await createScheduledPost(serverUrl, {...later, message: 'my password'});
  const [post] = await queryScheduledPost(database, 'channel').fetch();
  const change = {...later, message: 'never mind'};
  await server.as('alice').request('PUT', `/api/v4/posts/schedule/${post.id}`, change);

  await updateScheduledPost(serverUrl, post, tomorrow + DAY);
  const moved = {message: 'never mind', scheduled_at: tomorrow + DAY};
  expect(server.state.scheduledPosts.all()).toMatchObject([moved]);
});

test('a new time for one post leaves another on the list that was just scheduled, though the server lags', async () => {
  const {serverUrl, database, server} = await signedInServer();
  server.lag(DAY);
  await createScheduledPost(serverUrl, {...later, message: 'moved'});
  await createScheduledPost(serverUrl, {...later, message: 'other'});
  const [post] = await queryScheduledPost(database, 'channel').fetch();
  await updateScheduledPost(serverUrl, post, tomorrow + DAY);
  server.lag(0);
  expect(await queryScheduledPost(database, 'channel').fetchCount()).toBe(2);
});

test.each([true, false])(
  'whoever deletes a post too late learns that it was sent (event heard: %s)',
  async (isHeard) => {
    const {serverUrl, database, server} = await signedInServer();
    stopClock();
    await createScheduledPost(serverUrl, {...later, scheduled_at: Date.now() + SECOND});
    const [post] = await queryScheduledPost(database, 'channel').fetch();
    jest.advanceTimersByTime(SECOND);
    sendDuePosts(server.state);
    if (isHeard) {
      await post.destroyPermanently();
    }
    const message = 'This message has already been sent.';
    expect(await deleteScheduledPost(serverUrl, post.id, post)).toMatchObject({
      error: {intl: {defaultMessage: message}},
    });
    expect(await queryScheduledPost(database, 'channel').fetchCount()).toBe(0);
  },
);

test("a refusal comes with the server's text", async () => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(400, 'POST', {message: 'Too early'});
  expect(await createScheduledPost(serverUrl, later)).toMatchObject({error: {message: 'Too early'}});
});

test('an empty answer, as of a proxy, schedules nothing: the draft would be gone', async () => {
  const {serverUrl, server} = await signedInServer();
  server.answerWith(200, 'POST', {body: Buffer.alloc(0)});
  expect(await createScheduledPost(serverUrl, later)).toHaveProperty('error');
});

test('what waits in an archived channel stays on the list after a synchronisation', async () => {
  const {serverUrl, database, client} = await signedInServer();
  await createScheduledPost(serverUrl, later);
  await client.deleteChannel('channel');
  await (await getChannelById(database, 'channel'))?.destroyPermanently();
  await fetchScheduledPosts(serverUrl, 'team');
  expect(await queryScheduledPostsForTeam(database, 'team').fetchCount()).toBe(1);
});

test('a list that was written before a change undoes neither a new post nor a cancelled one', async () => {
  const {serverUrl, database, client} = await signedInServer();
  await createScheduledPost(serverUrl, {...later, message: 'cancelled'});
  const [cancelled] = await queryScheduledPost(database, 'channel').fetch();
  const askServer = client.getScheduledPostsForTeam.bind(client);
  jest.spyOn(client, 'getScheduledPostsForTeam').mockImplementation(async (...options) => {
    const answer = await askServer(...options);
    await createScheduledPost(serverUrl, {...later, message: 'new'});
    await deleteScheduledPost(serverUrl, cancelled.id);
    return answer;
  });
  await fetchScheduledPosts(serverUrl, 'team');
  expect((await queryScheduledPost(database, 'channel').fetch()).map(({message}) => message)).toEqual(['new']);
});

test('a post that was scheduled right before stays, though a copy of the database lacks it', async () => {
  const {serverUrl, database, server} = await signedInServer();
  server.lag(SECOND);
  await createScheduledPost(serverUrl, later);
  await fetchScheduledPosts(serverUrl, 'team');
  expect(await queryScheduledPost(database, 'channel').fetchCount()).toBe(1);
});

test('a fetched list replaces that of its own team, whichever team is current', async () => {
  const {serverUrl, database, client} = await signedInServer({
    prepare(server) {
      const schedule = () => server.as('alice').request('POST', '/api/v4/posts/schedule', later);
      server.state.clock.at(Date.now() - MINUTE, schedule);
      server.addTeam({id: 'second'});
    },
  });
  await fetchScheduledPosts(serverUrl, 'team');
  const [{id}] = await queryScheduledPost(database, 'channel').fetch();
  await fetchScheduledPosts(serverUrl, 'second');
  expect(await queryScheduledPost(database, 'channel').fetchCount()).toBe(1);
  await client.deleteScheduledPost(id);
  await fetchScheduledPosts(serverUrl, 'team');
  expect(await queryScheduledPost(database, 'channel').fetchCount()).toBe(0);
});
