// Somebody writes while lines break and the disk fills up. In the end each word must stand in one place: in a message, a
// draft or a scheduled message of the conversation where it was typed.
//
// SEEDS=1-500 tries others. With SHORTEN=1, a seed that fails tells only the steps that it needs for that.

import {setTimeout as pause} from 'node:timers/promises';

import type {ChatServer} from '@chat_server/server';
import {sendDuePosts} from '@chat_server/state/scheduled_post';
import {stopClock} from '@test/clock';
import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';

import {addFilesToDraft} from '@/actions/local/draft';
import {fetchPostsForChannel, fetchPostThread} from '@/actions/remote/post';
import {retryFailedPost} from '@/actions/remote/post_create';
import {KeyboardStateProvider} from '@/components/composer/keyboard/provider';
import {PostDraft} from '@/components/composer/post_draft';
import type {NewThread} from '@/components/composer/send/send_message';
import {HOUR, SECOND} from '@/constants/durations';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observePost} from '@/database/queries/post';
import type {Database} from '@/database/records/database';
import {getCallback, setCallback} from '@/managers/navigation/callbacks';
import {WebsocketManager} from '@/managers/websocket/manager';
import {control as disk} from '@/platform/sqlite/driver.sim';
import {testDevice} from '@/platform/testing';
import {useNewThread} from '@/plugins/agents/use_new_thread';
import {startDetached} from '@/utils/detached';
import {getPlainEmojiTables} from '@/utils/emoji/tables';
import {isPostFailed, isPostPendingOrFailed} from '@/utils/post';
import {forgetServer} from '@/utils/server_memory';

import {SendDraft} from './global_drafts/send_draft';
import type {Unsent} from './global_drafts/unsent';

type Step = {name: string; seed: number; pauseMs: number};

/** What the user has open. A conversation with an agent shows two composers, of which one begins a thread. */
type Page = {channelId?: string; rootId?: string; isChat?: boolean; toSend?: Unsent};

const PAGES: Record<string, Page> = {
  'opens a channel': {channelId: 'channel'},
  'opens another': {channelId: 'town-square'},
  'opens a thread': {channelId: 'channel', rootId: 'root'},
  'opens a chat with an agent': {channelId: 'direct', isChat: true},
  'opens the drafts': {},
};
const MESSAGES = /^(POST|PUT|DELETE) \/api\/v4\/posts/;

/** Each word is also the name of an emoji, so that it can be a reaction. */
const WORDS = getPlainEmojiTables().Emojis.flatMap(({short_names: [name]}) => name.match(/^[a-z]{3,}$/) ?? []);

let server: ChatServer;
let serverUrl: string;
let database: Database;
/** By each typed word the place where that was. */
let homes: Map<string, string>;
let choose: <T>(choices: readonly T[]) => T;

/** What the user does, and what happens to them. */
const DEEDS: Record<string, () => unknown> = {
  ...Object.fromEntries(Object.entries(PAGES).map(([name, page]) => [name, () => open(page)])),
  'types a word': () => write((text, word) => `${text}${word} `),
  'types a word in front': () => write((text, word) => `${word} ${text}`),
  'attaches a file': attach,
  'presses Enter': () => testDevice.keyboard.press('enter'),
  'presses Enter twice': () => ['enter', 'enter'].forEach(() => testDevice.keyboard.press('enter')),
  'presses the button': () => press('press'),
  'gives a command': () => write((text, word) => `/echo ${word} ${text}`, {enter: true}),
  reacts: () => write((text, word) => text || `+:${word}:`, {enter: true}),
  'schedules the text': schedule,
  'sends from the drafts': sendFromDrafts,
  'tries a failed message again': async () => {
    const failed = (await database.table('Post').fetch()).find(isPostFailed);
    begin(failed && retryFailedPost(serverUrl, failed));
  },
  'looks at another app': () => {
    testDevice.appState.set('background');
    testDevice.appState.set('active');
  },
  'waits for some seconds': () => pass(12 * SECOND, 200),

  'meets a failing disk': () => disk.failNextWrite(),
  'meets a full disk': () => disk.setFull(true),
  'makes room on the disk': () => disk.setFull(false),
  'meets a slow server': () => void server.stall(/^POST/, {times: 1}),
  'meets a refusal': () => void server.answerWith(choose([400, 403, 500]), MESSAGES, {times: 2}),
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
    await fillDisk();
    await end();
    await start();
  },
  'may only read': () => server.configure({ExperimentalTownSquareIsReadOnly: 'true'}),
  'may write again': () => server.configure({ExperimentalTownSquareIsReadOnly: 'false'}),
  'finds the thread deleted': () => server.state.posts.get('root')?.delete_at || server.as('bob').delete('root'),
};
const FREQUENT = ['types a word', 'presses Enter', 'opens a channel', 'opens a thread'];

const seeds = String(process.env.SEEDS ?? '1-4')
  .split(',')
  .map((range) => range.split('-').map(Number))
  .flatMap(([from, to = from]) => Array.from({length: to - from + 1}, (_, index) => from + index));

test.each(seeds)('each word stands in one place (seed %i)', async (seed) => {
  choose = chooser(seed);
  const names = [...Object.keys(DEEDS), ...FREQUENT, ...FREQUENT, ...FREQUENT];
  const steps = Array.from({length: 40}, (_, index) => ({
    name: choose(names),
    seed: seed * 100 + index,
    pauseMs: choose([0, 0, 20, 100, 400]),
  }));
  const wrong = await live(steps);
  expect(wrong && process.env.SHORTEN ? await shorten(steps, wrong) : wrong).toBe('');
});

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

/** Tells what was done and which words are lost, doubled or misplaced then; nothing if all are right. */
async function live(steps: readonly Step[]): Promise<string> {
  ({server, serverUrl, database} = await signedInServer({
    config: {CollapsedThreads: 'always_on', ScheduledPosts: 'true'},
    prepare: (chat) => chat.addChannel({id: 'direct', type: 'D', name: 'other__user', members: ['alice', 'bob']}),
    posts: [aPost({id: 'root', user_id: 'other'})],
  }));
  homes = new Map();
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
  await calmDown();
  const wrong = await findWrongWords();
  await end();
  jest.useRealTimers();
  return wrong.length > 0 ? [...done, ...wrong].join('\n') : '';
}

/** Everything works again, and each composer opens once more. */
async function calmDown() {
  ['may write again', 'has a good line again'].forEach((name) => DEEDS[name]());
  await fillDisk();
  server.dropSockets({forget: true});
  await pass(20 * SECOND, 200);
  for (const page of Object.values(PAGES)) {
    await open(page);
    await pass(400);
  }
}

async function findWrongWords(): Promise<string[]> {
  const {posts, reactions, scheduledPosts} = server.state;
  const unsent = (await database.table('Post').fetch()).filter(isPostPendingOrFailed);
  const texts = [
    ...posts.all().map((post) => ({kind: post.delete_at ? 'deleted' : 'sent', ...post})),
    ...posts
      .all()
      .flatMap((post) =>
        reactions.valuesOf(post.id).map(({emoji_name: message}) => ({kind: 'reacted', ...post, message, file_ids: []})),
      ),
    ...scheduledPosts.all().map((post) => ({kind: 'scheduled', ...post})),
    ...(await Promise.all(unsent.map(async (post) => ({kind: 'unsent', ...(await post.toApi())})))),
    ...(await database.table('Draft').fetch()).map(({channelId, rootId, message, files}) => {
      const file_ids = files.map(({id}) => id);
      return {kind: 'draft', channel_id: channelId, root_id: rootId, message, file_ids};
    }),
  ];
  return [...homes].flatMap(([word, home]) => {
    const found = texts.flatMap(({kind, channel_id, root_id, message, file_ids = []}) =>
      [...(message ?? '').split(/\W+/), ...file_ids]
        .filter((written) => written === word)
        .map(() => `${kind} in ${homeOf(channel_id, root_id)}`),
    );
    // A reply that was deleted with its thread may have been kept as a draft.
    const kept = found.filter((place) => !place.startsWith('deleted'));
    const places = kept.length > 0 ? kept : found;
    const isRight = places.length === 1 && (places[0].endsWith(` in ${home}`) || places[0].startsWith('reacted'));
    return isRight ? [] : `${word} of ${home} is ${places.join(' and ') || 'nowhere'}`;
  });
}

/** A text that begins a thread with an agent can end up in either. */
function homeOf(channelId = '', rootId = ''): string {
  return channelId === 'direct' ? channelId : `${channelId}/${rootId}`;
}

/** Lets time go by for app and server, faster than ours. */
async function pass(ms: number, step = 20) {
  for (let passed = 0; passed < ms; passed += step) {
    jest.advanceTimersByTime(step);
    sendDuePosts(server.state);
    await pause(1);
  }
}

async function open({channelId, rootId, isChat, toSend}: Page) {
  screen.rerender(
    <KeyboardStateProvider enabled>
      {channelId && <Composer channelId={channelId} />}
      {rootId && <ThreadComposer rootId={rootId} />}
      {isChat && <ChatComposer />}
      {toSend && <SendDraft post={toSend} />}
    </KeyboardStateProvider>,
  );
  begin(channelId ? fetchPostsForChannel(serverUrl, channelId) : undefined);
  begin(rootId ? fetchPostThread(serverUrl, rootId) : undefined);
  await pass(60);
}

function Composer(place: {channelId: string; rootId?: string; newThread?: NewThread}) {
  return (
    <PostDraft
      {...place}
      containerHeight={800}
      isChannelScreen={false}
      location={Screens.CHANNEL}
      portalName='host'
      testID={homeOf(place.channelId, place.rootId)}
    />
  );
}

/** The page of a thread closes when the thread is deleted. */
function ThreadComposer({rootId}: {rootId: string}) {
  const root = useObserved(() => observePost(database, rootId), [rootId]);
  return root?.deleteAt === 0 && <Composer channelId='channel' rootId={rootId} />;
}

function ChatComposer() {
  const [root, newThread] = useNewThread();
  return (
    <Composer channelId='direct' rootId={root && !isPostPendingOrFailed(root) ? root.id : ''} newThread={newThread} />
  );
}

/** One of the open fields, and the place to which it writes. */
function findField() {
  const fields = screen.queryAllByTestId(/\.post\.input$/);
  const field = fields.length > 0 ? choose(fields) : undefined;
  return {field, home: String(field?.props.testID).split('.')[0]};
}

async function write(change: (text: string, word: string) => string, {enter = false} = {}) {
  const {field, home} = findField();
  if (!field) {
    return '(nowhere)';
  }
  const word = WORDS[homes.size];
  const text = change(field.props.value, word);
  if (text !== field.props.value) {
    homes.set(word, home);
  }
  fireEvent.changeText(field, text);
  if (enter) {
    await pass(20);
    testDevice.keyboard.press('enter');
  }
  return `"${text}" in ${home}`;
}

async function attach() {
  const {field, home} = findField();
  const [channelId, rootId = ''] = home.split('/');
  const id = WORDS[homes.size];
  const file = {...server.addFile(id, id, {id}), clientId: id};
  if (field && !('error' in (await addFilesToDraft(serverUrl, channelId, rootId, [file])))) {
    homes.set(id, home);
    return `${id} in ${home}`;
  }
}

function press(event: 'press' | 'longPress') {
  const button = screen.queryAllByLabelText('Send').at(-1);
  if (button) {
    fireEvent(button, event);
  }
}

async function schedule() {
  setCallback(Screens.SCHEDULED_POST_OPTIONS, async () => {});
  press('longPress');
  await pass(100);
  const scheduled_at = Date.now() + choose([10 * SECOND, HOUR]);
  begin(getCallback(Screens.SCHEDULED_POST_OPTIONS)?.({scheduled_at}));
}

async function sendFromDrafts() {
  const unsent = [...(await database.table('Draft').fetch()), ...(await database.table('ScheduledPost').fetch())];
  if (unsent.length > 0) {
    const toSend = choose(unsent);
    const {message} = toSend;
    await open({toSend});
    fireEvent.press(screen.getByTestId('send_draft_button'));
    return `"${message}"`;
  }
}

/** Nothing else can be done while a question is open. */
async function agree() {
  for (let alert = testDevice.alerts.current(); alert; alert = testDevice.alerts.current()) {
    testDevice.alerts.press(alert.buttons.at(-1)?.text ?? '');
    await pass(40);
  }
}

/** What follows does not wait for it. */
function begin(work: Promise<unknown> | undefined) {
  startDetached(work ?? Promise.resolve(), 'A deed');
}

async function start() {
  await WebsocketManager.createClient(serverUrl, server.tokenFor('alice'));
  begin(WebsocketManager.initializeClient(serverUrl));
  renderInApp(<></>, {serverUrl, database});
  await open(PAGES['opens a channel']);
}

async function end() {
  screen.unmount();
  await WebsocketManager.invalidateClient(serverUrl);
  forgetServer(serverUrl);
}

/** What a disk has refused would not outlast the app. It gets that with the next texts that it takes. */
async function fillDisk() {
  disk.setFull(false);
  await open(PAGES['opens a channel']);
  for (let count = 0; count < 2; count++) {
    await write((text, word) => `${text}${word} `);
    await pass(400);
  }
}

/** The same choices for the same seed. */
function chooser(seed: number): typeof choose {
  let value = seed * 7919;
  return (choices) => {
    value = (value * 48271) % 2147483647;
    return choices[value % choices.length];
  };
}
