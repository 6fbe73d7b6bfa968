/*
 * Plays the colleagues of whoever is connected. Two loops run side by side, one for small talk and
 * one for tasks of runs, while a listener on the state's events answers posts and joins calls. All
 * of them share one wait, whose abort signal ends whatever is still sleeping. Who may be played is
 * decided afresh at each choice, because people sign in and out meanwhile.
 */
import {setTimeout as sleep} from 'node:timers/promises';

import {WebsocketEvents} from '@/constants/websocket';
import type {RawPost} from '@/types/post';
import type {RawUser} from '@/types/user';

import {createCallers} from './lively_calls';
import {workOnRuns} from './lively_runs';
import {isConversation, usersIn} from './state/access';
import {isLive} from './state/collections';
import type {ServerEvent} from './state/events';
import {wordsOf} from './state/mention';
import {announceTyping, createPost} from './state/post';
import {addReaction} from './state/reaction';
import {sessionsOf} from './state/session';
import type {ChatState} from './state/state';
import {statusOf} from './state/status';

type Remark = {channelId: string; rootId?: string; author: RawUser; text: string};

/** In milliseconds. */
type Pace = {pause: number; typing: number};

/** Channel and text. Each is said once, in this order. */
const SMALL_TALK = [
  ['mobile-app', 'The tablet pass has started. Landscape looks good so far.'],
  ['off-topic', 'There is fresh mango in the kitchen. Be quick :runner:'],
  ['design', 'I made the empty screens a little friendlier. Less grey, more explanation.'],
  ['mobile-app', '@mai when you have a minute: is the draft kept if the app is closed while typing?'],
  ['town-square', 'Reminder: the demo starts in an hour, and everybody is welcome.'],
  ['releases', 'The first testers have **rc.2**. No crashes so far :crossed_fingers:'],
  ['customer-questions', 'Ticket 2291 is answered: yes, accents do not matter in a search.'],
  ['off-topic', 'It is raining so hard that I cannot see the other side of the street.'],
  ['mobile-app', 'Scrolled through 100,000 messages on the old phone. My thumb gave up before the app did.'],
  ['design', 'Dark theme checked on all the new screens :white_check_mark:'],
  ['off-topic', 'Cà phê sữa đá, anybody? I am going down in five minutes.'],
  ['mobile-app', 'The tablet pass is done. Two small things, both about spacing.'],
];

const ANSWERS = [
  'Good point. Let me have a look.',
  'Sounds good to me :+1:',
  'Thanks! I will get back to you after this meeting.',
  'Ha, I was just about to write the same.',
  'Yes, let us do it that way.',
];

/** In a direct conversation, these words are answered by a call. */
const CALL_ME = /\bcall me\b/i;

/**
 * Lets people write now and then while somebody is connected, and answer when they are spoken to, until the returned
 * function is called. Nobody speaks for a person who has signed in.
 */
export function startLiveliness(
  state: ChatState,
  isWatched: () => boolean,
  pace: Pace = {pause: 40_000, typing: 3000},
): () => void {
  const stopping = new AbortController();
  // After the abort, a wait rejects, and that error is what breaks the loops off. With ref false,
  // a waiting timer does not keep the process alive.
  const wait = (time: number) => sleep(time, undefined, {signal: stopping.signal, ref: false});
  // Having no session is what marks a person as free to be played; bots and people who are offline
  // stay silent too.
  const isPlayed = (user: RawUser) =>
    !user.is_bot && sessionsOf(state, user.id).length === 0 && statusOf(state, user.id).status !== 'offline';

  const callers = createCallers({state, isPlayed, wait, breath: pace.typing});

  async function say({channelId, rootId = '', author, text}: Remark): Promise<void> {
    announceTyping(state, author.id, channelId, rootId);
    await wait(pace.typing);
    createPost(state, {channel_id: channelId, root_id: rootId, user_id: author.id, message: text});
  }

  // Waits between half and one and a half times the pace, so 20 to 60 seconds by default, and
  // again for as long as nobody watches.
  async function pause(): Promise<void> {
    do {
      await wait(pace.pause * (0.5 + Math.random()));
    } while (!isWatched());
  }

  // Takes one step per pause and ends for good the first time nothing is left to do.
  async function work(): Promise<void> {
    do {
      await pause();
    } while (workOnRuns(state, isPlayed));
  }

  async function chat(): Promise<void> {
    for (const [name, text] of SMALL_TALK) {
      await pause();
      const channel = state.channels.all().find((entry) => entry.name === name && isLive(entry));
      // Whoever is mentioned in the text cannot be its author, so mai does not ask herself about
      // the draft. Without a channel or an author the line is skipped, not kept for later.
      const author =
        channel &&
        anyOf(usersIn(state, channel.id).filter((user) => isPlayed(user) && !text.includes(`@${user.username}`)));
      if (author) {
        await say({channelId: channel.id, author, text});
      }
    }
  }

  async function answer(post: RawPost): Promise<void> {
    const isDirect = isConversation(state.channels.require(post.channel_id));
    const words = wordsOf(post.message);
    const author = anyOf(
      usersIn(state, post.channel_id).filter((user) => isPlayed(user) && (isDirect || words.has(`@${user.username}`))),
    );
    await wait(pace.typing / 2);
    if (author && isDirect && CALL_ME.test(post.message) && !state.calls.has(post.channel_id)) {
      await callers.ring(post.channel_id, author);
    } else if (author && isLive(post)) {
      if (!isDirect) {
        addReaction(state, post, author.id, 'eyes');
      }
      // Stays in the thread of the post if it has one. Otherwise a channel post starts a thread,
      // and a direct message is answered beside it.
      const rootId = post.root_id || (isDirect ? '' : post.id);
      await say({channelId: post.channel_id, rootId, author, text: anyOf(ANSWERS) ?? ''});
    }
  }

  // Reacts only to people with a session. Played people have none, so their own posts and calls do
  // not set off further answers. The event is matched with the last post of its channel, so the
  // post must be stored before listeners are told.
  function listen({name, audience}: ServerEvent): void {
    const post = name === 'posted' ? state.postsInChannel.of(audience.channel_id ?? '').at(-1) : undefined;
    if (post && !post.type && sessionsOf(state, post.user_id).length > 0) {
      answer(post).catch(fallSilent);
    }
    const call = name === WebsocketEvents.CALLS_CALL_START ? state.calls.get(audience.channel_id ?? '') : undefined;
    if (call && sessionsOf(state, call.owner_id).length > 0) {
      callers.joinIn(call.channel_id).catch(fallSilent);
    }
  }

  state.listeners.add(listen);
  chat().catch(fallSilent);
  work().catch(fallSilent);
  // Must be called when the server stops: it takes the listener off, then wakes every pending wait
  // with an error.
  return () => {
    state.listeners.delete(listen);
    stopping.abort();
  };
}

/** Ignores an error: the server has stopped or the channel was archived, so there is nothing more to say. */
function fallSilent(): void {}

/**
 * Gives undefined for an empty list, which callers take as nobody being there to speak.
 */
function anyOf<T>(items: T[]): T | undefined {
  return items[Math.floor(Math.random() * items.length)];
}
