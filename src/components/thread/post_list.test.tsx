import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {type Situation, signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {deletePostsForChannel} from '@/actions/local/channel_change';
import {fetchPostThread} from '@/actions/remote/post';
import {updateThreadFollowing} from '@/actions/remote/thread';
import {HOUR} from '@/constants/durations';
import {getPostById} from '@/database/queries/post';
import {enterThread, setCurrentThreadId} from '@/managers/reading';
import {delay} from '@/utils/promises';

import {ThreadPostList} from './post_list';

const LIST = 'thread.post_list';

async function fetchedThread(replyCount: number, config: Situation['config']) {
  const app = await signedInServer({config, posts: [aPost({id: 'root', user_id: 'other', create_at: 1})]});
  const reply = (number: number) =>
    app.server.addPost(aPost({id: `r${number}`, root_id: 'root', user_id: 'other', create_at: 10 + number}));
  Array.from({length: replyCount}, (_, number) => reply(number));
  await fetchPostThread(app.serverUrl, 'root');
  async function show() {
    const root = await getPostById(app.database, 'root');
    setCurrentThreadId('root');
    renderInApp(<>{root && <ThreadPostList rootPost={root} />}</>, app);
    return screen.findByTestId(`${LIST}.flat_list`);
  }
  return {...app, reply, show};
}

test('an end that is reached during another fetch does not put the older replies out of reach', async () => {
  const {serverUrl, show} = await fetchedThread(62, {});
  const list = await show();
  expect(screen.queryByTestId(`${LIST}.post.r0`)).toBeNull();

  let fetching: Promise<unknown>;
  act(() => void (fetching = fetchPostThread(serverUrl, 'root')));
  fireEvent(list, 'endReached');
  await act(() => fetching);
  fireEvent(list, 'endReached');
  await screen.findByTestId(`${LIST}.post.r0`);
});

test('the first reply of a long thread can be reached', async () => {
  const {show} = await fetchedThread(122, {});
  const list = await show();
  fireEvent(list, 'endReached');
  await screen.findByTestId(`${LIST}.post.r2`);
  fireEvent(list, 'endReached');
  await screen.findByTestId(`${LIST}.post.r0`);
});

test('scrolling misses no reply, neither of those that share a time nor of a long absence', async () => {
  const {server, serverUrl, show} = await fetchedThread(5, {CollapsedThreads: 'always_on'});
  const list = await show();
  fireEvent(list, 'endReached');
  await server.waitForRequest('fromPost=r0');
  const ids = Array.from({length: 130}, (_, number) => `late${number}`);
  ids.forEach((id, n) =>
    server.addPost(aPost({id, root_id: 'root', user_id: 'other', create_at: 1000 + Math.floor(n / 7)})),
  );
  await act(() => fetchPostThread(serverUrl, 'root'));
  for (const id of ['late14', 'r0']) {
    fireEvent(list, 'endReached');
    await screen.findByTestId(`${LIST}.post.${id}`);
  }
  const shown = screen.getAllByTestId(/\.post\.late\d+$/).map(({props}) => props.testID.split('.').at(-1));
  expect(shown).toEqual(ids.toReversed());
});

test('pulling the thread brings what is written before the time of an imported reply', async () => {
  const {server, serverUrl, show} = await fetchedThread(1, {});
  server.addPost(aPost({id: 'imported', root_id: 'root', user_id: 'other', create_at: Date.now() + HOUR}));
  await fetchPostThread(serverUrl, 'root');
  const list = await show();
  const {id} = server.as('bob').reply('root', 'now');
  fireEvent(list, 'refresh');
  await screen.findByTestId(`${LIST}.post.${id}`);
});

test('an open thread gets its translation anew, also that of replies before the newest page', async () => {
  const {server, serverUrl, show} = await fetchedThread(62, {});
  const list = await show();
  fireEvent(list, 'endReached');
  await screen.findByTestId(`${LIST}.post.r0`);
  server.state.posts.require('r0').message = 'Trưa nay?';
  const leave = enterThread('root');
  await act(() => deletePostsForChannel(serverUrl, 'channel', {prepareRecordsOnly: false}));
  leave();
  await screen.findByText('Trưa nay?');
});

test('older replies are asked for again after a page has failed', async () => {
  const {server, show} = await fetchedThread(62, {});
  const list = await show();
  server.answerWith(403, '/root/thread', {times: 1});
  // The root and 60 replies, the overview and a date.
  const oldestRow = {index: 62, item: {type: 'date'}};
  fireEvent(list, 'viewableChange', [oldestRow]);
  await screen.findByTestId(`${LIST}.post.r0`);
});

test.each([
  {isFollowing: true, marks: 2},
  {isFollowing: false, marks: 0},
])('followed: $isFollowing; opening it and a new reply mark it read $marks times', async ({isFollowing, marks}) => {
  const {serverUrl, server, reply, show} = await fetchedThread(1, {CollapsedThreads: 'always_on'});
  await updateThreadFollowing(serverUrl, 'team', 'root', isFollowing);
  await show();
  reply(1);
  await act(() => fetchPostThread(serverUrl, 'root'));
  await screen.findByTestId(`${LIST}.post.r1`);
  await waitFor(() => expect(server.requests.filter((request) => request.includes('/root/read/'))).toHaveLength(marks));
});

test('a reply that comes beneath another thread is marked read only once its own is on top again', async () => {
  const {serverUrl, server, reply, show} = await fetchedThread(1, {CollapsedThreads: 'always_on'});
  await updateThreadFollowing(serverUrl, 'team', 'root', true);
  const marks = () => server.requests.filter((request) => request.includes('/root/read/')).length;
  await show();
  await waitFor(() => expect(marks()).toBe(1));
  act(() => setCurrentThreadId('another'));
  reply(1);
  await act(() => fetchPostThread(serverUrl, 'root'));
  await screen.findByTestId(`${LIST}.post.r1`);
  await act(() => delay(100));
  expect(marks()).toBe(1);
  act(() => setCurrentThreadId('root'));
  await waitFor(() => expect(marks()).toBe(2));
});

test('a thread whose replies could not be fetched says so, and shows them once they come', async () => {
  const {serverUrl, server, reply, show} = await fetchedThread(0, {});
  reply(1);
  const answerAgain = server.answerWith(500, '/root/thread');
  await fetchPostThread(serverUrl, 'root');
  await show();
  expect(screen.getByText("Couldn't load this list")).toBeOnTheScreen();
  answerAgain();
  await waitFor(() => expect(screen.queryByTestId(`${LIST}.post.r1`)).not.toBeNull());
  expect(screen.queryByText("Couldn't load this list")).toBeNull();
});
