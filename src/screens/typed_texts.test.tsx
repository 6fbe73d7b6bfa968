// Somebody writes while lines break and the disk fills up. In the end each word must stand in one place: in a message,
// a draft or a scheduled message of the conversation where it was typed.
//
// With SHORTEN=1, a seed that fails tells only the steps that it needs for that.

import {setTimeout as pause} from 'node:timers/promises';

import type {ChatServer} from '@chat_server/server';
import {sendDuePosts} from '@chat_server/state/scheduled_post';
import {type Choose, chooser, seedsOr} from '@test/chance';
import {stopClock} from '@test/clock';
import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';
import type {ComponentProps, ReactNode} from 'react';

import {addFilesToDraft} from '@/actions/local/draft';
import {getDraftText, removeDraft} from '@/actions/local/draft_text';
import {deleteFailedPost} from '@/actions/remote/given_up_posts';
import {fetchPostsForChannel, fetchPostThread} from '@/actions/remote/post';
import {retryFailedPost} from '@/actions/remote/post_create';
import {updateScheduledPost} from '@/actions/remote/scheduled_post';
import {deleteScheduledPost} from '@/actions/remote/scheduled_post_removal';
import {login} from '@/actions/remote/sign_in';
import {NetworkManager} from '@/client/network_manager';
import {KeyboardStateProvider} from '@/components/composer/keyboard/provider';
import {PostDraft} from '@/components/composer/post_draft';
import {HOUR, SECOND} from '@/constants/durations';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {observePost} from '@/database/queries/post';
import {getRunningCommands} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import {getCallback, setCallback} from '@/managers/navigation/callbacks';
import {terminateSession} from '@/managers/session/termination';
import {WebsocketManager} from '@/managers/websocket/manager';
import {control as disk} from '@/platform/sqlite/driver.sim';
import {testDevice} from '@/platform/testing';
import {useNewThread} from '@/plugins/agents/use_new_thread';
import type {RawPost} from '@/types/post';
import {startDetached} from '@/utils/detached';
import {getPlainEmojiTables} from '@/utils/emoji/tables';
import {isPostFailed, isPostPendingOrFailed} from '@/utils/post';
import {forgetServer} from '@/utils/server_memory';

import {SendDraft} from './global_drafts/send_draft';

type Step = {name: string; seed: number; pauseMs: number};

/** A chat with an agent has two composers with the same text, until one of them has begun a thread. */
const PAGES: Record<string, () => ReactNode> = {
  'opens a channel': () => <Composer channelId='channel' />,
  'opens another': () => <Composer channelId='town-square' />,
  'opens a thread': () => [<Composer key='channel' channelId='channel' />, <ThreadComposer key='thread' />],
  'opens a chat': () => [<Composer key='channel' channelId='direct' />, <ChatComposer key='chat' />],
  'opens the drafts': () => undefined,
};
const MESSAGES = /^(POST|PUT|DELETE) \/api\/v4\/posts/;
/** These words are names of emojis, too, so that each can be a reaction. */
const WORDS = getPlainEmojiTables().Emojis.flatMap(({short_names: [name]}) => name.match(/^[a-z]{3,}$/) ?? []);

/** The home of a word that was deleted. */
const NOBODY = 'nobody';

let server: ChatServer;
let serverUrl: string;
let database: Database;
/** Where each word was typed. */
let homes: Map<string, string>;
let hasDiskFailed: boolean;
let choose: Choose;
let schedulings = 0;

/** What the user does, and what happens to them. */
const DEEDS: Record<string, () => unknown> = {
  ...Object.fromEntries(Object.entries(PAGES).map(([name, page]) => [name, () => open(page())])),
  'types a word': () => write((text, word) => `${text}${word} `),
  'attaches a file': attach,
  'presses Enter': () => testDevice.keyboard.press('enter'),
  'presses Enter twice': () => ['enter', 'enter'].forEach(() => testDevice.keyboard.press('enter')),
  'presses the button': () => press('press'),
  'gives a command': () => write((text, word) => text || `/echo ${word} `, {enter: true}),
  reacts: () => write((text, word) => text || `+:${word}:`, {enter: true}),
  'schedules the text': async () => {
    setCallback(Screens.SCHEDULED_POST_OPTIONS, async () => {});
    press('longPress');
    await pass(100);
    schedulings++;
    const scheduling = getCallback(Screens.SCHEDULED_POST_OPTIONS)?.({
      scheduled_at: Date.now() + choose([20 * SECOND, HOUR]),
    });
    begin(Promise.resolve(scheduling).finally(() => schedulings--));
  },
  'sends from the drafts': async () => {
    const unsent = [...(await database.table('Draft').fetch()), ...(await database.table('ScheduledPost').fetch())];
    await open(unsent.length > 0 && <SendDraft post={choose(unsent)} />);
    screen.queryAllByTestId('send_draft_button').forEach((button) => fireEvent.press(button));
  },
  'tries a failed message again': async () => {
    const failed = (await database.table('Post').fetch()).find(isPostFailed);
    begin(failed && retryFailedPost(serverUrl, failed));
  },
  'deletes a failed message': async () => {
    const failed = (await database.table('Post').fetch()).find(isPostFailed);
    if (failed && !hasDiskFailed) {
      const text = `${failed.message} ${(await failed.files.fetchIds()).join(' ')}`;
      // The disk may fail before that is done. Then the message stays.
      begin(deleteFailedPost(serverUrl, failed).then((result) => 'error' in result || giveUp(text)));
    }
    return failed?.message;
  },
  'deletes a draft': async () => {
    // What was just sent is no draft any more.
    await pass(100);
    const drafts = await database.table('Draft').fetch();
    if (drafts.length === 0 || hasDiskFailed || schedulings > 0) {
      return '(none)';
    }
    const {channelId, rootId, files} = choose(drafts);
    const {text} = await getDraftText({serverUrl, channelId, rootId});
    giveUp(`${text} ${files.map(({id}) => id).join(' ')}`);
    await removeDraft(serverUrl, channelId, rootId);
    return text;
  },
  'clears the field': async () => {
    if (hasDiskFailed || schedulings > 0) {
      return '(not now)';
    }
    await pass(100);
    return write((text) => {
      giveUp(text);
      return '';
    });
  },
  'deletes a scheduled message': async () => {
    const [post] = await database.table('ScheduledPost').fetch();
    if (!post || hasDiskFailed) {
      return '(none)';
    }
    const {id, message, files} = post;
    const deleting = deleteScheduledPost(serverUrl, id, post).then((result) => {
      if (!('error' in result)) {
        giveUp(`${message} ${files.map((file) => file.id).join(' ')}`);
      }
    });
    begin(deleting);
    return message;
  },
  'moves a scheduled message': async () => {
    const [post] = await database.table('ScheduledPost').fetch();
    begin(post && updateScheduledPost(serverUrl, post, Date.now() + choose([20 * SECOND, HOUR])));
    return post?.message;
  },
  'is removed from the channel': () =>
    server.state.channelMembers.has('town-square', 'user') && server.as('alice').leave('town-square'),
  'is added again': () =>
    server.state.channelMembers.has('town-square', 'user') || server.as('alice').join('town-square'),
  'looks at another app': () => {
    testDevice.appState.set('background');
    testDevice.appState.set('active');
  },
  'waits for some seconds': () => pass(12 * SECOND, 200),

  'meets a failing disk': () => {
    hasDiskFailed = true;
    disk.failNextWrite();
  },
  'meets a full disk': () => {
    hasDiskFailed = true;
    disk.setFull(true);
  },
  'makes room on the disk': () => disk.setFull(false),
  'meets a slow server': () => void server.stall(/^POST .*(posts|schedule)$/, {times: 1}),
  'meets a refusal': () => void server.answerWith(choose([400, 403, 500]), MESSAGES, {times: 2}),
  'meets a limit': () => void server.answerWith(429, MESSAGES, {times: choose([1, 3])}),
  'loses a request': () => void server.drop(MESSAGES, {times: 1}),
  'loses an answer': () => void server.loseAnswer(MESSAGES, {times: choose([1, 2])}),
  'goes offline': () => {
    server.drop();
    server.dropSockets({forget: choose([true, false])});
    testDevice.network.set({isConnected: false});
  },
  'has a good line again': () => {
    server.reset();
    testDevice.network.set({isConnected: true});
  },
  'sees the app end': async () => {
    if (hasDiskFailed) {
      return '(not with what only the memory has)';
    }
    await pass(400);
    await end();
    await start();
  },
  'signs in again after the server has ended the session': async () => {
    if (hasDiskFailed) {
      return '(not with what only the memory has)';
    }
    server.reset();
    server.endSessions('alice');
    await during(terminateSession(serverUrl, {keepsUnsent: true}));
    screen.unmount();
    // What the old session still asks for would end a faster sign-in.
    await pass(400);
    await NetworkManager.createClient(serverUrl);
    const {config} = server.state;
    await during(login(serverUrl, {loginId: 'alice', password: 'practice', config, serverDisplayName: 'Practice'}));
    ({database} = getServerDatabaseAndOperator(serverUrl));
    await start();
  },
  'may only read': () => server.configure({ExperimentalTownSquareIsReadOnly: 'true'}),
  'may write again': () => server.configure({ExperimentalTownSquareIsReadOnly: 'false'}),
  'finds the thread deleted': () => server.state.posts.get('root')?.delete_at || server.as('bob').delete('root'),
};
const FREQUENT = ['types a word', 'presses Enter', 'opens a channel', 'opens a thread'];

test.each(seedsOr('1-3,25799'))(
  'each word stands in one place (seed %i)',
  async (seed) => {
    choose = chooser(seed);
    const names = [...Object.keys(DEEDS), ...FREQUENT, ...FREQUENT, ...FREQUENT];
    const steps = Array.from({length: 40}, (_, index) => ({
      name: choose(names),
      seed: seed * 100 + index,
      pauseMs: choose([0, 0, 20, 100, 400]),
    }));
    const wrong = await live(steps);
    expect(wrong && process.env.SHORTEN ? await shorten(steps, wrong) : wrong).toBe('');
  },
  600_000,
);

/** Leaves out steps, many at first, for as long as the others fail as well. */
async function shorten(steps: readonly Step[], wrong: string) {
  for (let size = steps.length >> 1; size > 0; size >>= 1) {
    for (let at = 0; at < steps.length;) {
      const fewer = steps.filter((_, index) => index < at || index >= at + size);
      const still = await live(fewer);
      [steps, wrong, at] = still ? [fewer, still, at] : [steps, wrong, at + size];
    }
  }
  return wrong;
}

/** Takes the steps. If words are lost, doubled or misplaced then, it tells them after what was done. */
async function live(steps: readonly Step[]): Promise<string> {
  ({server, serverUrl, database} = await signedInServer({
    config: {CollapsedThreads: 'always_on', ScheduledPosts: 'true'},
    prepare: (chat) => chat.addChannel({id: 'direct', type: 'D', name: 'other__user', members: ['alice', 'bob']}),
    posts: [aPost({id: 'root', user_id: 'other'})],
  }));
  homes = new Map();
  hasDiskFailed = false;
  schedulings = 0;
  stopClock();
  // React draws when it would for a user, not when a test says so.
  Reflect.set(globalThis, 'IS_REACT_ACT_ENVIRONMENT', false);
  await start();

  const done: string[] = [];
  for (const {name, seed, pauseMs} of steps) {
    choose = chooser(seed);
    const told = await DEEDS[name]();
    done.push(`${name} ${typeof told === 'string' ? told : ''} (${pauseMs} ms)`);
    await pass(pauseMs);
    await agree();
  }
  // With the next text that it takes, a disk also gets those that it has refused.
  const recovery = [
    'is added again',
    'makes room on the disk',
    'may write again',
    'has a good line again',
    'opens a channel',
  ];
  for (const name of [...recovery, 'types a word', 'types a word']) {
    await DEEDS[name]();
    await pass(400);
  }
  // Synchronises twice: before what is scheduled for soon has been sent, and after.
  for (const wait of [20 * SECOND, 5 * SECOND]) {
    server.dropSockets({forget: true});
    await pass(wait, 200);
  }
  for (const page of Object.values(PAGES)) {
    await open(page());
    await pass(400);
  }
  let wrong = await findWrongWords();
  if (hasDiskFailed && wrong.length > 0) {
    // The text of a refused command that a full disk could not store waits in memory until its field is empty.
    for (const page of Object.values(PAGES)) {
      await open(page());
      // A composer hears the keys a moment after it is drawn.
      await pass(400);
      await DEEDS['presses Enter']();
      await pass(3 * SECOND, 200);
    }
    wrong = await findWrongWords();
  }
  await end();
  jest.useRealTimers();
  return wrong.length > 0 ? [...done, ...wrong].join('\n') : '';
}

async function findWrongWords(): Promise<string[]> {
  const places = new Map(WORDS.map((word) => [word, [] as string[]]));
  function note(kind: string, {channel_id, root_id, message = '', file_ids = []}: Partial<RawPost>) {
    for (const word of [...message.split(/\W+/), ...file_ids]) {
      places.get(word)?.push(`${kind} in ${homeOf(channel_id, root_id)}`);
    }
  }
  for (const post of server.state.posts.all()) {
    note(post.delete_at ? 'deleted' : 'sent', post);
    server.state.reactions.valuesOf(post.id).forEach(({emoji_name}) => places.get(emoji_name)?.push('a reaction'));
  }
  server.state.scheduledPosts.all().forEach((post) => note('scheduled', post));
  for (const post of (await database.table('Post').fetch()).filter(isPostPendingOrFailed)) {
    note('unsent', await post.toApi());
  }
  for (const {channelId, rootId, message, files} of await database.table('Draft').fetch()) {
    note('draft', {channel_id: channelId, root_id: rootId, message, file_ids: files.flatMap(({id}) => id ?? [])});
  }
  for (const {channelId, rootId, draft} of await getRunningCommands(database)) {
    note('waiting', {channel_id: channelId, root_id: rootId, message: draft.message});
  }
  return [...homes].flatMap(([word, home]) => {
    const [place = 'nowhere', ...more] = (places.get(word) ?? []).toSorted();
    if (home === NOBODY) {
      const left = [place, ...more].filter((one) => !/^(deleted|nowhere)/.test(one));
      return left.map((one) => `${word}, which was deleted, is ${one}`);
    }
    // A command that came back while the disk failed stays noted for the next start.
    const others = more.filter((other) => !hasDiskFailed || !other.startsWith('waiting'));
    // A reply that was deleted with its thread may have been kept as a draft.
    const isOnce = others.length === 0 || (others.length === 1 && place.startsWith('deleted'));
    const isRight = isOnce && (place === 'a reaction' || place.endsWith(` in ${home}`));
    return isRight ? [] : `${word} of ${home} is ${[place, ...others].join(' and ')}`;
  });
}

/** Lets time go by for app and server, faster than ours. */
async function pass(ms: number, step = 20) {
  for (let passed = 0; passed < ms; passed += step) {
    jest.advanceTimersByTime(step);
    sendDuePosts(server.state);
    await pause(1);
  }
}

async function during(work: Promise<unknown>) {
  let isOver = false;
  begin(work.finally(() => (isOver = true)));
  while (!isOver) {
    await pass(20);
  }
}

/** Does work for which the next steps do not wait. */
function begin(work: Promise<unknown> | undefined) {
  startDetached(work ?? Promise.resolve(), 'A deed');
}

async function start() {
  const token = server.tokenFor('alice');
  await NetworkManager.createClient(serverUrl, token);
  await WebsocketManager.createClient(serverUrl, token);
  begin(WebsocketManager.initializeClient(serverUrl));
  renderInApp(<></>, {serverUrl, database});
  await DEEDS['opens a channel']();
}

/** What the server has not answered by then remains unknown. */
async function end() {
  screen.unmount();
  NetworkManager.invalidateClient(serverUrl);
  await WebsocketManager.invalidateClient(serverUrl);
  forgetServer(serverUrl);
  // Here, what waits for a pause in the typing outlives the app, and must not go on beside the next start.
  await pass(3 * SECOND, 200);
}

async function open(page: ReactNode) {
  screen.rerender(<KeyboardStateProvider enabled>{page}</KeyboardStateProvider>);
  ['channel', 'town-square', 'direct'].forEach((id) => begin(fetchPostsForChannel(serverUrl, id)));
  begin(fetchPostThread(serverUrl, 'root'));
  await pass(60);
}

function Composer(place: Pick<ComponentProps<typeof PostDraft>, 'channelId' | 'rootId' | 'newThread'>) {
  const look = {containerHeight: 800, isChannelScreen: false, location: Screens.CHANNEL, portalName: 'host'};
  return <PostDraft {...place} {...look} testID={homeOf(place.channelId, place.rootId)} />;
}

/** Closes when the thread is deleted. */
function ThreadComposer() {
  const root = useObserved(() => observePost(database, 'root'), []);
  return root?.deleteAt === 0 && <Composer channelId='channel' rootId='root' />;
}

function ChatComposer() {
  const [root, newThread] = useNewThread();
  const rootId = root && !isPostPendingOrFailed(root) ? root.id : '';
  return <Composer channelId='direct' rootId={rootId} newThread={newThread} />;
}

/**
 * The place that must hold a text. In the chat, a text that begins a thread can end up in the channel or the thread.
 */
function homeOf(channelId = '', rootId = ''): string {
  return channelId === 'direct' ? channelId : `${channelId}/${rootId}`;
}

function giveUp(text: string) {
  text.split(/\W+/).forEach((word) => homes.has(word) && homes.set(word, NOBODY));
}

/** Changes the text in one of the open fields. */
async function write(change: (text: string, word: string) => string, {enter = false} = {}) {
  const fields = screen.queryAllByTestId(/\.post\.input$/);
  if (fields.length === 0) {
    return '(nowhere)';
  }
  const field = choose(fields);
  const {value, testID} = field.props;
  const [home] = testID.split('.');
  const word = WORDS[homes.size];
  const text = change(value, word);
  if (text !== value && text.includes(word)) {
    homes.set(word, home);
  }
  fireEvent.changeText(field, text);
  if (enter) {
    await pass(20);
    testDevice.keyboard.press('enter');
    // Until a command is answered, nobody has its text.
    await pass(100);
  }
  return `"${text}" in ${home}`;
}

async function attach() {
  const home = choose(['channel/', 'channel/root', 'direct']);
  const [channelId, rootId = ''] = home.split('/');
  const id = WORDS[homes.size];
  const added = await addFilesToDraft(serverUrl, channelId, rootId, [{...server.addFile(id, id, {id}), clientId: id}]);
  if (!('error' in added)) {
    homes.set(id, home);
    return `${id} to ${home}`;
  }
}

function press(event: 'press' | 'longPress') {
  const buttons = screen.queryAllByLabelText('Send');
  buttons.slice(-1).forEach((button) => fireEvent(button, event));
}

/** Nothing else can be done while a question is open. */
async function agree() {
  for (let alert = testDevice.alerts.current(); alert; alert = testDevice.alerts.current()) {
    testDevice.alerts.press(alert.buttons.at(-1)?.text ?? '');
    await pass(40);
  }
}
