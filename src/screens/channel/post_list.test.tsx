import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {type Situation, signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {deletePostsForChannel} from '@/actions/local/channel_change';
import {markChannelAsViewed} from '@/actions/local/channel_unread';
import {markPostAsDeleted} from '@/actions/local/post';
import {markChannelAsRead} from '@/actions/remote/channel_unread';
import {sendEphemeralPost} from '@/actions/remote/ephemeral_post';
import {fetchPostsForChannel} from '@/actions/remote/post';
import {createPost} from '@/actions/remote/post_create';
import {handleNewPostEvent} from '@/actions/websocket/post';
import {HOUR} from '@/constants/durations';
import {getMyChannel} from '@/database/queries/channel';
import {getLatestInChannel} from '@/database/queries/post';
import {NavigationStore} from '@/managers/navigation/store';
import {setGateClosed} from '@/managers/security/cover';
import {SnackBarStore} from '@/managers/snack_bar';

import {ChannelPostList} from './post_list';

const LIST = 'channel.post_list';

const numbered = (count: number, from = 0) =>
  Array.from({length: count}, (_, index) => {
    const number = from + index;
    return aPost({id: `p${number}`, user_id: 'other', message: `number ${number}`, create_at: 1000 + number});
  });

const isShown = (id: string) => screen.queryByTestId(`${LIST}.post.${id}`) !== null;
const tell = (event: string, ...args: unknown[]) => fireEvent(screen.getByTestId(`${LIST}.flat_list`), event, ...args);
const see = (...indexes: number[]) =>
  tell(
    'viewableChange',
    indexes.map((index) => ({index, item: {type: 'date'}})),
  );

async function show(
  situation: Situation,
  member: {viewedAt?: number; lastViewedAt?: number; messageCount?: number} = {},
) {
  const app = await signedInServer(situation);
  await (await getMyChannel(app.database, 'channel'))?.update((stored) => Object.assign(stored, member));
  renderInApp(<ChannelPostList channelId='channel' />, app);
  await screen.findByTestId(`${LIST}.flat_list`);
  return app;
}

test('shows 100 stored posts and then 300 at a time, and asks the server only after the last of them', async () => {
  const {server} = await show({
    posts: numbered(405, 2),
    prepare: (chat) => numbered(2).forEach((post) => chat.addPost(post)),
  });
  const pagesAsked = () => server.received.filter(({url}) => url.includes('before=')).length;
  expect([isShown('p307'), isShown('p306')]).toEqual([true, false]);

  tell('endReached');
  await waitFor(() => expect([isShown('p7'), isShown('p6')]).toEqual([true, false]));

  tell('endReached');
  await waitFor(() => expect(isShown('p2')).toBe(true));
  expect(pagesAsked()).toBe(0);

  tell('endReached');
  await waitFor(() => expect(isShown('p0')).toBe(true));
  expect(pagesAsked()).toBe(1);
});

test('asks for older posts again after a page has failed', async () => {
  const {server} = await show({
    posts: numbered(60, 1),
    prepare: (chat) => numbered(1).forEach((post) => chat.addPost(post)),
  });
  server.answerWith(403, 'before=', {times: 1});

  tell('viewableChange', [{index: 60, item: {type: 'date'}}]);

  await waitFor(() => expect(isShown('p0')).toBe(true));
});

test('pages on past a page of which no post is shown', async () => {
  const hidden = numbered(60, 1).map((post) => ({...post, type: 'system_ephemeral_add_to_channel'}));
  await show({
    posts: numbered(60, 61),
    prepare: (chat) => [...numbered(1), ...hidden].forEach((post) => chat.addPost(post)),
  });

  tell('viewableChange', [{index: 60, item: {type: 'date'}}]);

  await waitFor(() => expect(isShown('p0')).toBe(true));
});

test.each([7, 70])('scrolling shows all messages in the order of the server where %i share a time', async (alike) => {
  const posts = numbered(200).map((post, index) => ({...post, create_at: 1000 + Math.floor(index / alike)}));
  await show({prepare: (chat) => posts.forEach((post) => chat.addPost(post))});
  await waitFor(() => {
    tell('endReached');
    expect(isShown('p0')).toBe(true);
  });
  const shown = screen.getAllByTestId(/\.post\.p\d+$/).map(({props}) => props.testID.split('.').at(-1));
  expect(shown).toEqual(posts.map(({id}) => id).reverse());
});

test('pages on after its messages were fetched anew', async () => {
  const {serverUrl} = await show({prepare: (chat) => numbered(200).forEach((post) => chat.addPost(post))});
  const scrollBack = () =>
    waitFor(() => {
      tell('endReached');
      expect(isShown('p100')).toBe(true);
    });
  await scrollBack();
  await act(async () => {
    await deletePostsForChannel(serverUrl, 'channel', {prepareRecordsOnly: false});
    await fetchPostsForChannel(serverUrl, 'channel');
  });
  await waitFor(() => expect(isShown('p100')).toBe(false));
  await scrollBack();
});

test('pages on from the first message, not from a notice above it that the server does not know', async () => {
  const app = await signedInServer();
  await sendEphemeralPost(app.serverUrl, 'You are away', 'channel');
  await createPost(app.serverUrl, {channel_id: 'channel', root_id: '', message: 'Hello'});
  const first = await getLatestInChannel(app.database, 'channel');
  renderInApp(<ChannelPostList channelId='channel' />, app);
  await screen.findByText(/^Welcome to/);

  tell('endReached');

  expect(await app.server.waitForRequest('before=')).toMatchObject({url: expect.stringContaining(`=${first?.id}&`)});
});

test.each([
  {name: '', messageCount: 25},
  {name: ', also if no event has counted them', messageCount: 0},
  {name: ', also if they are counted after they came into view', messageCount: 25, isLate: true},
])('counts the unread messages above the view until their line is reached$name', async ({messageCount, isLate}) => {
  const member = {viewedAt: 1029, messageCount};
  const posts = [...numbered(40), ...numbered(5, 40).map((post) => ({...post, user_id: 'user'})), ...numbered(15, 45)];
  const {database} = await show({posts}, isLate ? {viewedAt: 2000} : member);
  await act(() => getMyChannel(database, 'channel'));

  see(0, 9);
  if (isLate) {
    await act(async () => (await getMyChannel(database, 'channel'))?.update((stored) => Object.assign(stored, member)));
  }
  await screen.findByText('16 new messages');

  see(21, 30);
  expect(screen.queryByText('16 new messages')).toBeNull();
  await waitFor(async () => expect((await getMyChannel(database, 'channel'))?.messageCount).toBe(0));
});

test('messages that the user watches coming are not told as new once they leave the view', async () => {
  const {server, serverUrl} = await show({posts: numbered(60)}, {viewedAt: 1054});
  see(0, 9);
  for (const from of [60, 68]) {
    numbered(8, from).forEach((post) => server.addPost(post));
    await act(() => fetchPostsForChannel(serverUrl, 'channel'));
    await screen.findByTestId(`${LIST}.post.p${from + 7}`);
    see(0, 9);
  }
  expect(screen.queryByText(/\d new message/)).toBeNull();
});

test('what came while another server was in front is read when the channel shows again', async () => {
  const {database} = await show({prepare: (chat) => chat.as('bob').post('channel', '@alice look')});
  await waitFor(async () => expect(await getMyChannel(database, 'channel')).toMatchObject({mentionsCount: 0}));
});

describe('a post that arrives in the open channel', () => {
  afterEach(() => {
    NavigationStore.reset();
    act(() => setGateClosed('device authentication', false));
  });

  test.each([
    {name: 'leaves the line of a backlog where it is', viewedAt: 1029, firstNew: 'p30'},
    {name: 'gets no line while the user watches', viewedAt: 1059, firstNew: undefined},
    {name: 'gets the line while the user cannot see it', viewedAt: 1059, isCovered: true, firstNew: 'live'},
  ])('$name', async ({viewedAt, isCovered = false, firstNew}) => {
    NavigationStore.updateFromNavigationState({routes: [{name: 'channel'}]});
    const member = {viewedAt, lastViewedAt: 2000};
    const {serverUrl} = await show({posts: numbered(60), currentChannelId: 'channel'}, member);
    act(() => setGateClosed('device authentication', isCovered));

    const post = JSON.stringify(aPost({id: 'live', user_id: 'other', create_at: Date.now() + 1}));
    const broadcast = {channel_id: 'channel', team_id: '', user_id: '', omit_users: {}};
    await act(() => handleNewPostEvent(serverUrl, {event: 'posted', seq: 1, data: {post}, broadcast}));
    await screen.findByTestId(`${LIST}.post.live`);

    const newestFirst = screen.getAllByTestId(/\.(post\.(p\d+|live)|new_messages_line)$/);
    const names = newestFirst.map(({props}) => props.testID.split('.').at(-1));
    expect(names[names.indexOf('new_messages_line') - 1]).toBe(firstNew);
  });

  test('is told as read, also above an imported post of the future', async () => {
    const posts = [...numbered(1), aPost({id: 'imported', user_id: 'other', create_at: Date.now() + HOUR})];
    const {server, serverUrl} = await show({posts, currentChannelId: 'channel'});
    const reports = () => server.received.filter(({url}) => url.endsWith('/view')).length;
    await waitFor(() => expect(reports()).toBe(1));

    const post = JSON.stringify(aPost({id: 'live', user_id: 'other', create_at: Date.now()}));
    const broadcast = {channel_id: 'channel', team_id: '', user_id: '', omit_users: {}};
    await act(() => handleNewPostEvent(serverUrl, {event: 'posted', seq: 1, data: {post}, broadcast}));
    await waitFor(() => expect(reports()).toBe(2));
  });

  test('is not new at the next visit', async () => {
    const {serverUrl, database} = await signedInServer();
    const seenAt = Date.now();

    await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
    await markChannelAsViewed(serverUrl, 'channel', {prepareRecordsOnly: false});

    expect((await getMyChannel(database, 'channel'))?.viewedAt).toBeGreaterThanOrEqual(seenAt);
  });
});

test.each(['custom_of_an_unknown_plugin', 'custom_llmbot'])('shows the text of a post of type %s', async (type) => {
  await show({posts: [aPost({type, message: 'Said by a plugin', props: {from_plugin: 'true'}, create_at: 1000})]});

  expect(await screen.findByText('Said by a plugin')).toBeOnTheScreen();
});

test('shows a message that could not be sent as failed', async () => {
  const {serverUrl, server} = await show({posts: numbered(60)});
  server.answerWith(500);

  await act(() => createPost(serverUrl, {channel_id: 'channel', root_id: '', message: 'Still here'}));

  expect(await screen.findByText('Still here')).toBeOnTheScreen();
  expect(await screen.findByLabelText('Message not sent')).toBeOnTheScreen();
});

test('a post that is deleted while it shows says so, and goes at a tap', async () => {
  const posts = numbered(61);
  const {serverUrl} = await show({posts});

  await act(() => markPostAsDeleted(serverUrl, posts[59], {prepareRecordsOnly: false}));
  fireEvent.press(await screen.findByText('(message deleted)'));

  await waitFor(() => expect(isShown('p59')).toBe(false));
});

test('a first page that fails does not pass for the beginning, and is asked for until it comes', async () => {
  const app = await signedInServer({prepare: (chat) => numbered(2).forEach((post) => chat.addPost(post))});
  const answerAgain = app.server.answerWith(500, '/channels/channel/posts');
  renderInApp(<ChannelPostList channelId='channel' />, app);
  expect(await screen.findByText("Couldn't load this list")).toBeOnTheScreen();
  answerAgain();
  await waitFor(() => expect(isShown('p1')).toBe(true), {timeout: 10_000});
  expect(screen.queryByText("Couldn't load this list")).toBeNull();
});

test('a refresh that fails is told', async () => {
  const {server} = await show({posts: numbered(60)});
  server.answerWith(403, '/channels/channel/posts');
  tell('refresh');
  await waitFor(() => expect(SnackBarStore.get()).toMatchObject({error: {status_code: 403}}));
});

test('messages that events have brought do not pass for the beginning', async () => {
  const app = await signedInServer({
    posts: numbered(1, 1),
    prepare: (chat) => numbered(2).forEach((post) => chat.addPost(post)),
  });
  const answer = app.server.stall('/channels/channel/posts');
  renderInApp(<ChannelPostList channelId='channel' />, app);
  await waitFor(() => expect(isShown('p1')).toBe(true));
  expect(screen.queryByText(/^Welcome to/)).toBeNull();
  answer();
  expect(await screen.findByText(/^Welcome to/)).toBeOnTheScreen();
});
