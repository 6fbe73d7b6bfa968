// Somebody writes in several conversations by turns, and goes from page to page between the words. Each word and each
// picture arrives once, unchanged, in the place where it was written, and what was deleted as unsent reaches nobody. A
// browser and a phone lend their hands.

import {setTimeout as pause} from 'node:timers/promises';
import {isDeepStrictEqual} from 'node:util';

import {drawLandscape} from '@chat_server/pictures/drawings';
import type {ChatServer} from '@chat_server/server';

import type {Choose} from './chance';
import {eventually} from './eventually';

/**
 * The hands of a browser or a phone. What they press, hold or see is named by its test id, label or text. The topmost
 * thing with that name counts, on the topmost `page` if one is given.
 */
export type Hands = {
  /** Whether a channel shows beside its threads. */
  isWide?: boolean;
  press: (name: string, page?: string) => Promise<unknown>;
  hold: (name: string, page?: string) => Promise<unknown>;
  sees: (name: string, page?: string) => Promise<unknown>;
  lacks: (name: string) => Promise<unknown>;
  /** What stands in the topmost text field. */
  read: () => Promise<string>;
  /** Real keys, which go wherever the device sends them. */
  type: (text: string) => Promise<unknown>;
  enter: () => Promise<unknown>;
  /** Moves the caret in the topmost text field. */
  putCaret: (edge: 'start' | 'end') => Promise<unknown>;
  paste: (picture: string) => Promise<unknown>;
  /** Only with a mouse. */
  drop?: (picture: string, page: string) => Promise<unknown>;
  goBack: () => Promise<unknown>;
  /** The texts that the app has in the channel. */
  messages: () => Promise<string[]>;
};

/** A conversation, and the pages that lie between it and the one beneath, the upper first. */
type Place = {name: string; through: string[]};

/**
 * What a place must hold: the user's first message, which was there before and is edited, and all that came since. Each
 * picture tells whether it came with its word.
 */
type Content = {edited: string; words: string[]; pictures: string[]};

type Writer = {
  server: ChatServer;
  hands: Hands;
  choose: Choose;
  /** The open conversations. They lie on one another, the topmost last. */
  places: Place[];
  /** What the server must hold in the end, by place. */
  due: Record<string, Content>;
  count: number;
};

type Move = (writer: Writer) => Promise<unknown>;

const CHANNEL = 'channel';
/** Each topic has a thread, whose first message has a picture and a link to the next one. */
const TOPICS = ['Lunch', 'Dinner', 'Tea'];
const AUTHORS = ['carol', 'dave', 'erin'];
/** Two people are called Anna Le, and one has the username "ben". */
const OWN = ['@tất cả: xin chào', '@anna', '@ben님 danke', 'Thanks @anna'];
/** Each begins with a letter of the journey's keyboard, since a page is not told of the key for any other. */
const WORDS = ['ok', 'tôi', 'ok好的', 'no'];
const STEPS = 15;
const SEND = /^POST \/api\/v4\/posts$/;
export const PICTURE = drawLandscape(90, 60);

const EDITS = [
  {edge: 'end', typed: ' ok'},
  {edge: 'end', typed: '\nok'},
  {edge: 'start', typed: '@'},
] as const;

const MOVES: Record<string, Move> = {
  write,
  'press Enter': ({hands}) => hands.enter(),
  'paste a picture': async (writer) => {
    const word = await write(writer);
    dueAt(writer).pictures.push(`${word}.png with its word`);
    await writer.hands.paste(`${word}.png`);
    if (writer.choose([true, false])) {
      await writer.hands.enter();
    }
  },
  'drop a picture': async (writer) => {
    const {hands, choose, places, due} = writer;
    const isBeside = hands.isWide && places.every(({through}) => through.length === 0);
    const place = choose(isBeside ? [CHANNEL, placeOf(writer)] : [placeOf(writer)]);
    if (hands.drop) {
      const picture = `${writer.count++}.png`;
      due[place].pictures.push(`${picture} alone`);
      await hands.drop(picture, place === CHANNEL ? 'channel.screen' : 'thread.screen');
      // The caret may have followed the picture.
      await hands.putCaret('end');
    }
  },
  'follow a link': async (writer) => {
    const topic = topicAt(writer);
    await writer.hands.press(`or ${after(topic)}`, rowOf(writer, idOf(topic)));
    await openFound(writer, after(topic), []);
  },
  'open a thread': async (writer) => {
    if (writer.places.length === 1) {
      await openThread(writer, topicAt(writer));
    }
  },
  // Only while no thread is open: none can lie beneath what is opened in this way.
  'open a pinned message from the info': async (writer) => {
    if (writer.places.length === 1) {
      const topic = topicAt(writer);
      await writer.hands.press('navigation.header.title', 'channel.screen');
      await writer.hands.press('channel_info.options.pinned_messages.option');
      await writer.hands.press(`post.${idOf(topic)}`, 'pinned_messages.screen');
      await openFound(writer, topic, ['pinned_messages.screen', 'channel_info.screen']);
    }
  },
  'go back': async (writer) => {
    if (writer.places.length > 1) {
      await leave(writer);
    }
  },
  'mention somebody from their profile': async (writer) => {
    const {hands} = writer;
    const topic = topicAt(writer);
    await hands.press('post_header.display_name', rowOf(writer, idOf(topic)));
    await hands.press('user_profile_options.mention.option');
    const {words} = dueAt(writer);
    words.push(`@${AUTHORS[TOPICS.indexOf(topic)]}`);
    const isSeen = async () =>
      expect([...arrived(writer)[placeOf(writer)].words, ...wordsIn(await hands.read())]).toEqual(words);
    await eventually(isSeen, {pauseMs: 50, times: 200});
  },
  'look at a picture': async (writer) => {
    const {hands} = writer;
    const topic = topicAt(writer);
    await hands.press(`${pictureIdOf(topic)}-file`, rowOf(writer, idOf(topic)));
    await hands.sees('gallery');
    await hands.goBack();
    await hands.lacks('gallery');
  },
  'edit a message': async (writer) => {
    const {hands, choose} = writer;
    const {edge, typed} = choose(EDITS);
    await hands.hold(rowOf(writer, ownIdOf(placeOf(writer))));
    await hands.press('post_options.edit_post.option');
    await hands.sees('edit_post.message.input');
    await hands.putCaret(edge);
    await hands.type(typed);
    await hands.press('edit_post.save.button');
    await hands.lacks('edit_post.screen');
    const {edited} = dueAt(writer);
    dueAt(writer).edited = edge === 'end' ? edited + typed : typed + edited;
  },
};

/** Takes some moves, sends what is left, and compares. A failure tells the moves. */
export async function writeBusily(server: ChatServer, hands: Hands, choose: Choose) {
  const places = [CHANNEL, ...TOPICS];
  const due = Object.fromEntries(places.map((place, index) => [place, {edited: OWN[index], words: [], pictures: []}]));
  const writer: Writer = {server, hands, choose, places: [{name: CHANNEL, through: []}], due, count: 0};
  const story: string[] = [];
  try {
    await takeMoves(writer, story);
    await sendLeftovers(writer);
    // What was deleted on its way can still arrive, and stays until a server that lags finds it.
    await eventually(() => expect(arrived(writer)).toEqual(due));
    const onServer = server.state.posts.all().filter(({delete_at}) => !delete_at);
    await eventually(async () =>
      expect((await hands.messages()).sort()).toEqual(onServer.map(({message}) => message).sort()),
    );
  } catch (error) {
    (error as Error).stack += `\n\nIts seed chose:\n${story.join('\n')}`;
    throw error;
  }
}

async function takeMoves(writer: Writer, story: string[]) {
  const {choose} = writer;
  const moves = Array.from({length: STEPS}, () => choose(Object.entries(MOVES)));
  // This move comes only once, since it takes ten seconds.
  moves.splice(choose([...moves.keys()]), 0, ['delete what was not sent', deleteUnsent]);
  for (const [name, move] of moves) {
    story.push(`${placeOf(writer)}: ${name}`);
    await move(writer);
    await pause(choose([0, 0, 100, 500]));
  }
}

async function sendLeftovers(writer: Writer) {
  while (writer.places.length > 1) {
    await leave(writer);
  }
  await sendAll(writer);
  for (const topic of TOPICS) {
    await openThread(writer, topic);
    await sendAll(writer);
    await leave(writer);
  }
}

/** Gives the server what the journey needs before the sign-in. */
export function fillServer(server: ChatServer, choose: Choose) {
  const people = [...AUTHORS, 'ben'].map((username) => ({username}));
  const namesakes = ['anna', 'anna.le'].map((username) => ({username, first_name: 'Anna', last_name: 'Le'}));
  [...people, ...namesakes].forEach((person) => server.addUser(person));
  server.addChannel({id: CHANNEL, name: CHANNEL, display_name: 'Channel'});
  server.configure({CollapsedThreads: choose(['always_on', 'disabled'])});
  for (const [index, topic] of TOPICS.entries()) {
    const message = `${topic}?\n\n[or ${after(topic)}](${server.url}/team/pl/${idOf(after(topic))})`;
    const {id} = server.addFile(`${topic}.png`, PICTURE, {id: pictureIdOf(topic)});
    server.as(AUTHORS[index]).post(CHANNEL, message, {id: idOf(topic), file_ids: [id], is_pinned: true});
  }
  for (const [index, place] of [CHANNEL, ...TOPICS].entries()) {
    server.as('alice').post(CHANNEL, OWN[index], {id: ownIdOf(place), root_id: place === CHANNEL ? '' : idOf(place)});
  }
}

async function write(writer: Writer) {
  const word = `${writer.choose(WORDS)}${writer.count++}`;
  dueAt(writer).words.push(word);
  await writer.hands.type(`${word} `);
  return word;
}

/** Deletes a message whose request is still on its way. */
async function deleteUnsent(writer: Writer) {
  const {server, hands, choose} = writer;
  await sendAll(writer);
  const release = server.stall(SEND);
  await write(writer);
  dueAt(writer).words.pop();
  await hands.enter();
  await hands.press('post.failed.button');
  await hands.press('post.failed.delete');
  await hands.lacks('post.failed.delete');
  setTimeout(release, choose([0, 300, 2000]));
}

async function openThread(writer: Writer, topic: string) {
  await writer.hands.press(rowOf(writer, idOf(topic)));
  await arrive(writer, {name: topic, through: []});
}

/** Opens a thread from the card that a link or a found message opens. */
async function openFound(writer: Writer, topic: string, through: string[]) {
  await writer.hands.press(`permalink.post_list.post.${idOf(topic)}`);
  await arrive(writer, {name: topic, through});
}

async function arrive(writer: Writer, place: Place) {
  writer.places.push(place);
  await writer.hands.sees(rowOf(writer, idOf(place.name)), 'thread.screen');
}

async function leave(writer: Writer) {
  const {hands, places} = writer;
  const {through = []} = places.pop() ?? {};
  await hands.goBack();
  await (places.length > 1
    ? hands.sees(rowOf(writer, idOf(placeOf(writer))), 'thread.screen')
    : hands.lacks('thread.screen'));
  for (const page of through) {
    await hands.goBack();
    await hands.lacks(page);
  }
}

/** Presses Enter until all has arrived. While a picture is on its way, Enter does nothing. */
async function sendAll(writer: Writer) {
  const isDone = () => isDeepStrictEqual(arrived(writer)[placeOf(writer)], dueAt(writer));
  for (let tries = 0; tries < 30 && !isDone(); tries++) {
    await writer.hands.enter();
    await pause(500);
  }
  expect(arrived(writer)[placeOf(writer)]).toEqual(dueAt(writer));
}

function arrived({server: {state}, due}: Writer): Writer['due'] {
  const posts = state.posts.all().filter(({user_id, type, delete_at}) => user_id === 'user' && !type && !delete_at);
  function picturesOf(post: (typeof posts)[number]) {
    const names = state.files.pick(post.file_ids ?? []).map(({info}) => info.name);
    return names.map(
      (name) => `${name} ${wordsIn(post.message).includes(name.replace('.png', '')) ? 'with its word' : 'alone'}`,
    );
  }
  function contentOf(place: string): Content {
    const rootId = place === CHANNEL ? '' : idOf(place);
    const [own, ...others] = posts.filter(({root_id}) => root_id === rootId);
    return {
      edited: own.message,
      words: others.flatMap(({message}) => wordsIn(message)),
      pictures: others.flatMap(picturesOf),
    };
  }
  return Object.fromEntries(Object.keys(due).map((place) => [place, contentOf(place)]));
}

const wordsIn = (text: string) => text.split(/\s+/).filter(Boolean);
const idOf = (topic: string) => topic.toLowerCase().padEnd(26, '0');
const ownIdOf = (place: string) => `own${idOf(place)}`.slice(0, 26);
const pictureIdOf = (topic: string) => `picture${idOf(topic)}`.slice(0, 26);
const after = (topic: string) => TOPICS[(TOPICS.indexOf(topic) + 1) % TOPICS.length];
const placeOf = ({places}: Writer) => places.at(-1)?.name ?? CHANNEL;
const dueAt = (writer: Writer) => writer.due[placeOf(writer)];
/** A topic that shows where the writer is: the channel shows all, a thread its own. */
const topicAt = (writer: Writer) => (writer.places.length > 1 ? placeOf(writer) : writer.choose(TOPICS));
const rowOf = ({places}: Writer, postId: string) =>
  `${places.length > 1 ? 'thread' : 'channel'}.post_list.post.${postId}`;
