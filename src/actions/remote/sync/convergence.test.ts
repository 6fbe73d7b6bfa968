// Others act at random while the connection breaks and comes back. In the end, device and server must hold the same.

import type {ChatServer} from '@chat_server/server';
import {presentThread} from '@chat_server/state/thread';
import {type Choose, chooser, seedsOr} from '@test/chance';
import {eventually} from '@test/eventually';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';

import {fetchPostsForChannel} from '@/actions/remote/post';
import {getMyChannel, queryAllChannels} from '@/database/queries/channel';
import {queryReactionsForPost} from '@/database/queries/reaction';
import {queryShownPosts} from '@/database/queries/shown_posts';
import {queryThreads} from '@/database/queries/thread';
import {WebsocketManager} from '@/managers/websocket/manager';
import type {RawPost} from '@/types/post';
import {delay} from '@/utils/promises';

type Actor = ReturnType<ChatServer['as']>;

/** Alice acts on another device. */
type Scene = {server: ChatServer; alice: Actor; bob: Actor; channelId: string; post: RawPost; text: string};

const CHANNELS = ['channel', 'second', 'third'];
const STEPS = 40;

const rootOf = (post: RawPost) => post.root_id || post.id;
const threadRoute = (post: RawPost) => `/api/v4/users/me/teams/team/threads/${rootOf(post)}`;

const DEEDS: Record<string, (scene: Scene) => unknown> = {
  archive: ({bob}) => bob.request('DELETE', '/api/v4/channels/third'),
  delete: ({bob, post}) => bob.delete(post.id),
  direct: ({server, bob, text}) => bob.post(server.addConversation('bob', 'alice').id, text),
  edit: ({bob, post, text}) => bob.edit(post.id, `${post.message} ${text}`),
  follow: ({alice, post}) => alice.request('PUT', `${threadRoute(post)}/following`),
  join: ({alice, channelId}) => alice.join(channelId),
  leave: ({alice, channelId}) => alice.leave(channelId),
  markUnread: ({alice, post}) => alice.request('POST', `/api/v4/users/me/posts/${rootOf(post)}/set_unread`, {}),
  mention: ({bob, channelId, text}) => bob.post(channelId, `@alice ${text}`),
  ownPost: ({alice, channelId, text}) => [alice.view(channelId), alice.post(channelId, text), alice.view(channelId)],
  ownReply: ({alice, post, text}) => [alice.view(post.channel_id), alice.reply(rootOf(post), text)],
  pin: ({bob, post}) => bob.request('POST', `/api/v4/posts/${post.id}/${post.is_pinned ? 'unpin' : 'pin'}`),
  post: ({bob, channelId, text}) => bob.post(channelId, text),
  react: ({bob, post}) => bob.react(post.id, 'smile'),
  read: ({alice, channelId}) => alice.view(channelId),
  readThread: ({server, alice, post}) => alice.request('PUT', `${threadRoute(post)}/read/${server.state.clock.now()}`),
  rename: ({bob, channelId, text}) => bob.request('PUT', `/api/v4/channels/${channelId}/patch`, {display_name: text}),
  reply: ({bob, post, text}) => bob.reply(rootOf(post), text),
  replyWithMention: ({bob, post, text}) => bob.reply(rootOf(post), `@alice ${text}`),
  restore: ({alice, bob}) => [bob.request('POST', '/api/v4/channels/third/restore'), alice.view('third')],
  unfollow: ({alice, post}) => alice.request('DELETE', `${threadRoute(post)}/following`),
  unreact: ({bob, post}) => bob.unreact(post.id, 'smile'),
};

test.each(seedsOr('1-4,25,77,150,187,232,335'))(
  'the device comes to hold what the server holds (seed %i)',
  async (seed) => {
    const isCollapsed = seed % 3 !== 0;
    const app = await signedInServer({
      config: {CollapsedThreads: isCollapsed ? 'always_on' : 'disabled'},
      prepare: (server) => {
        server.user('bob').roles = 'system_user system_admin';
        CHANNELS.slice(1).forEach((id) => server.addChannel({id, name: id, display_name: id}));
        CHANNELS.forEach((id) => server.as('bob').post(id, 'first'));
      },
    });
    const {serverUrl, server} = app;
    // The app's timers run with the clock, but end with the test: some would go on for long after it.
    jest.useFakeTimers({advanceTimers: 5, doNotFake: ['Date', 'nextTick', 'queueMicrotask', 'setImmediate']});
    await WebsocketManager.createClient(serverUrl, server.tokenFor('alice'));
    await connect(app);
    await live(app, chooser(seed));

    await eventually(async () => expect(await storedCounts(app)).toEqual(trueCounts(server, isCollapsed)));
    for (const {id} of channelsOfAlice(server)) {
      await eventually(() => expectSamePosts(app, id, isCollapsed));
    }
  },
);

/** At about every tenth step the line breaks, or comes back. Half of the breaks cannot be resumed. */
async function live(app: SignedInServer, choose: Choose) {
  const {server} = app;
  const actors = {server, alice: server.as('alice'), bob: server.as('bob')};
  const lineChanges = ['resumable', 'lost', ...Array<undefined>(18)];
  let mendLine: (() => void) | undefined;
  for (let step = 0; step < STEPS; step++) {
    const change = choose(lineChanges);
    if (change && mendLine) {
      mendLine();
      mendLine = undefined;
      await connect(app);
    } else if (change) {
      mendLine = server.drop('/websocket');
      server.dropSockets({forget: change === 'lost'});
    }
    const post = choose(server.state.posts.all().filter(({delete_at, type}) => !delete_at && !type));
    try {
      choose(Object.values(DEEDS))({...actors, channelId: choose(CHANNELS), post, text: `step ${step}`});
    } catch {
      // The server refuses what cannot be done, such as reading a channel that one has left.
    }
    await delay(choose([0, 0, 20]));
  }
  mendLine?.();
  await connect(app);
}

function connect({serverUrl, server}: SignedInServer) {
  return eventually(async () => {
    await WebsocketManager.initializeClient(serverUrl);
    expect(server.isConnected()).toBe(true);
  });
}

function channelsOfAlice({state}: ChatServer) {
  return state.channels.all().filter(({id, delete_at}) => !delete_at && state.channelMembers.has(id, 'user'));
}

function trueCounts(server: ChatServer, isCollapsed: boolean) {
  const {state} = server;
  const channels = channelsOfAlice(server).map((channel) => {
    const member = state.channelMembers.get(channel.id, 'user');
    const [total, read, mentions] = isCollapsed
      ? [channel.total_msg_count_root, member?.msg_count_root, member?.mention_count_root]
      : [channel.total_msg_count, member?.msg_count, member?.mention_count];
    return [channel.id, channel.team_id && channel.display_name, Math.max(0, Number(total) - Number(read)), mentions];
  });
  const threads = channelsOfAlice(server)
    .flatMap(({id}) => state.postsInChannel.of(id))
    .filter((post) => isCollapsed && !post.root_id && !post.delete_at)
    .map((root) => presentThread(state, root, 'user'))
    .filter((thread) => thread.is_following && thread.unread_replies > 0)
    .map((thread) => [thread.id, thread.reply_count, thread.unread_replies, thread.unread_mentions]);
  return [...channels, ...threads].map(String).sort();
}

async function storedCounts({database}: SignedInServer) {
  const stored = await queryAllChannels(database).where({deleteAt: 0}).fetch();
  const channels = stored.map(async ({id, teamId, displayName}) => {
    const member = await getMyChannel(database, id);
    return [id, teamId && displayName, member?.isUnread ? member.messageCount : 0, member?.mentionsCount];
  });
  const unread = await queryThreads(database, {includeDmGm: true, onlyUnreads: true}).fetch();
  const threads = unread.map((thread) => [thread.id, thread.replyCount, thread.unreadReplies, thread.unreadMentions]);
  return [...(await Promise.all(channels)), ...threads].map(String).sort();
}

/** As the channel shows once it is opened. What lies before its oldest post comes by scrolling. */
async function expectSamePosts({serverUrl, database, server: {state}}: SignedInServer, id: string, rootsOnly: boolean) {
  await fetchPostsForChannel(serverUrl, id);
  const shown = await queryShownPosts(database, id, {anchor: 0, depth: 1, rootsOnly}).fetch();
  const stored = shown
    .filter((post) => !post.deleteAt)
    .map(async (post) => [
      post.id,
      post.message,
      post.isPinned,
      await queryReactionsForPost(database, post.id).fetchCount(),
    ]);
  const oldest = shown.at(-1)?.createAt ?? 0;
  const expected = state.postsInChannel
    .of(id)
    .filter((post) => !post.delete_at && post.create_at >= oldest && !(rootsOnly && post.root_id))
    .map((post) => [post.id, post.message, post.is_pinned, state.reactions.valuesOf(post.id).length]);
  expect((await Promise.all(stored)).reverse().map(String)).toEqual(expected.map(String));
}
