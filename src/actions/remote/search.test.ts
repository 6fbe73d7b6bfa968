import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {orThrow} from '@/actions/frame';
import {getMyChannel} from '@/database/queries/channel';
import {getPostById, queryPostsInChannel} from '@/database/queries/post';
import {getSystemValue} from '@/database/queries/system_value';
import {getThreadById} from '@/database/queries/thread';
import {getCurrentUser, getUserById} from '@/database/queries/user';

import {fetchRecentMentions, searchFiles, searchPosts} from './search';
import {fetchThread} from './thread';

test('mentions are stored with their unknown author and channel, and stay when the next search fails', async () => {
  const {serverUrl, database, server} = await signedInServer();
  const carol = server.addUser({username: 'carol'});
  server.addChannel({id: 'new'});
  server.as('carol').post('new', 'for nobody');
  const {id} = server.as('carol').post('new', 'for @alice');

  await fetchRecentMentions(serverUrl);
  expect(await getPostById(database, id)).toBeDefined();
  expect(await getMyChannel(database, 'new')).toBeDefined();
  // A slow answer about the author is stored later.
  await waitFor(async () => expect(await getUserById(database, carol.id)).toBeDefined());
  expect(await queryPostsInChannel(database, 'new').fetchCount()).toBe(0);

  server.answerWith(400);
  expect(await fetchRecentMentions(serverUrl)).toHaveProperty('error');
  expect(await getSystemValue(database, 'RECENT_MENTIONS')).toEqual([id]);
});

test('a found message leaves its thread followed and unread', async () => {
  const {serverUrl, database, server, operator} = await signedInServer({config: {CollapsedThreads: 'always_on'}});
  const {id} = server.as('alice').post('channel', 'plan');
  server.as('bob').reply(id, 'which?');
  orThrow(await fetchThread(serverUrl, 'team', id));
  const thread = await getThreadById(database, id);
  const before = {isFollowing: true, unreadReplies: 1, lastReplyAt: thread?.lastReplyAt};
  expect(thread).toMatchObject(before);

  await searchPosts(serverUrl, 'team', {terms: 'plan', is_or_search: false});
  expect(await getThreadById(operator.database, id)).toMatchObject(before);
});

test('the server’s setting and the user’s zone go with a search', async () => {
  const {serverUrl, database, server} = await signedInServer({config: {ExperimentalViewArchivedChannels: 'false'}});
  const user = await getCurrentUser(database);
  await user?.update((row) => {
    row.timezone = {useAutomaticTimezone: 'false', automaticTimezone: '', manualTimezone: 'Asia/Bangkok'};
  });
  await searchPosts(serverUrl, 'team', {terms: 'plan', is_or_search: false, include_deleted_channels: true});
  expect(server.received[0].body).toMatchObject({include_deleted_channels: false, time_zone_offset: 7 * 3600});
});

test('files of a conversation are searched in the current team, and come with their post’s props', async () => {
  const {serverUrl, server} = await signedInServer({
    prepare: (each) => each.addFile('plan.txt', 'text', {id: 'file'}),
    posts: [aPost({file_ids: ['file'], props: {from_bot: 'true'}})],
  });
  const result = await searchFiles(serverUrl, '', {terms: 'plan', is_or_search: true}, {type: 'D'});
  expect(result).toMatchObject({files: [{id: 'file', postProps: {from_bot: 'true'}}], channels: ['channel']});
  expect(server.requests).toEqual(['POST /api/v4/teams/team/files/search']);
});
