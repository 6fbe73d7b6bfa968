// Somebody follows notices, links, tabs and Back in any order. Here stands what can be pressed on each page, and where
// it must lead. The browser and the simulated phone have hands of their own for it.

import {drawLandscape} from '@chat_server/pictures/drawings';
import type {ChatServer} from '@chat_server/server';

import {delay} from '@/utils/promises';
import {isPresent} from '@/utils/type_tests';

import type {Choose} from './chance';
import {eventually} from './eventually';

/** A channel in which bob has written one message: with a picture, an answer, and links to all rooms. */
export type Room = {server: ChatServer; teamId: string; id: string; name: string; rootId: string};

/** The pages by their test ids, and what tells each from others of its kind. */
const SHOWN = {
  'channel_list.screen': ({name}: Room) => name,
  'mentions.screen': about,
  'saved_messages.screen': about,
  'search_messages.screen': about,
  'channel.screen': about,
  'global_threads.screen': about,
  'thread.screen': answer,
  'permalink.screen': about,
  'channel_info.screen': ({name}: Room) => name,
  'pinned_messages.screen': about,
  'user_profile.screen': () => 'Bob Baker',
  gallery: () => '',
};

export type Kind = keyof typeof SHOWN;
type Page = {kind: Kind; room: Room};

/** The pages through which Back leads, the topmost last. In a wide window the first ones are those beside the list. */
type Trail = Page[];

export type Hands = {
  isWide: boolean;
  /** Presses what has this name, on the topmost page of that kind if one is given. */
  press(name: string, kind?: Kind): Promise<unknown>;
  goBack(): Promise<unknown>;
  tapNotice(room: Room, rootId: string): Promise<unknown>;
  followLink(address: string): Promise<unknown>;
  /** Opens what has this name in the finder. */
  find(name: string): Promise<unknown>;
  /** Presses the button of the only alert. */
  answer(button: string): Promise<unknown>;
  /** Ends the app and starts it again. If `isOffline`, the network is back once a page shows. */
  restart(isOffline: boolean): Promise<unknown>;
  signIn(server: ChatServer): Promise<unknown>;
  /** Gives a browser's window the other width, and the next time its own again. */
  turn?(): Promise<unknown>;
  /** Writes into the text field of that page, and sends it. */
  write(text: string, kind: Kind): Promise<unknown>;
  /** The pages that a press can reach, the topmost last. */
  look(): Promise<{kind: string; text: string}[]>;
};

type Place = {
  trail: Trail;
  isWide: boolean;
  /** The last page of the home that was shown and passes the test. */
  last: (test: (page: Page) => boolean) => Page;
};

type Move = {
  /** On which pages it can be done. What lacks this comes from outside the app. */
  on?: Kind[];
  /** Which rooms can be chosen for it on the page of a room. */
  to?: (here: Room, room: Room) => boolean;
  act: (hands: Hands, room: Room, kind: Kind) => Promise<unknown>;
  lead: (room: Room, place: Place) => Trail;
};

/** So soon, a link would take the next press for the second half of a double press. */
const LOOK_MS = 500;
const SOON = {pauseMs: 100, times: 100};
const NAMES = ['Attic', 'Bakery', 'Cellar', 'Dairy', 'Forge', 'Garden'];
const SESSION_END = 'the end of a session';
const LOGOUT = 'a logout';
const NEW_SESSION = 'a new session';
const ENDS = [SESSION_END, LOGOUT];
const LIST = 'channel_list.screen';
const CHANNEL = 'channel.screen';
const THREADS = 'global_threads.screen';
const THREAD = 'thread.screen';
const PERMALINK = 'permalink.screen';
/** A phone shows these above the list, a wide window beside it. */
const PANES: Kind[] = [CHANNEL, THREADS];
const TABS: Kind[] = ['mentions.screen', 'saved_messages.screen', 'search_messages.screen'];
const COLLECTIONS: Kind[] = [...TABS, 'pinned_messages.screen'];
const WITH_MESSAGES: Kind[] = [CHANNEL, THREAD, PERMALINK, ...COLLECTIONS];

const isSame = (here: Room, room: Room) => here === room;
const isOther = (here: Room, room: Room) => here !== room;
const isOnServer = (here: Room, room: Room) => here.server === room.server;
const isInTeam = (here: Room, room: Room) => isOnServer(here, room) && here.teamId === room.teamId;
const isOnServerOf =
  (room: Room) =>
  ({room: one}: Page) =>
    isOnServer(one, room);
const isPane = ({kind}: Page) => PANES.includes(kind);
const isTab = ({kind}: Page) => TABS.includes(kind);
/** The panes of the home that Back goes through. One that was opened from a tab is left out: Back leads to that tab. */
const panesOf = (trail: Trail) =>
  trail.filter((page, index) => isPane(page) && !(index > 0 && isTab(trail[index - 1])));

const above =
  (kind: Kind) =>
  (room: Room, {trail}: {trail: Trail}): Trail => [...trail, {kind, room}];

/**
 * A phone closes the rest. Beside the list, Back returns to the tab from which it came, and to what was there before.
 */
const atHome =
  (kind: Kind) =>
  (room: Room, {trail, isWide}: Place): Trail => {
    const page = {kind, room};
    if (!isWide) {
      return [{kind: LIST, room}, page];
    }
    if (!isOnServer(trail[0].room, room)) {
      return [page];
    }
    const panes = panesOf(trail);
    const last = panes[panes.length - 1];
    const isThere = last.kind === kind && (kind === CHANNEL ? isSame : isInTeam)(last.room, room);
    const tab = trail.findLast((one) => isPane(one) || isTab(one));
    return [...panes, ...(isThere ? [] : [page]), ...(tab && isTab(tab) ? [tab, page] : [])];
  };

/** A linked message takes the place of one that is on top. */
function toPermalink(room: Room, {trail, last}: Place): Trail {
  const others = trail.at(-1)?.kind === PERMALINK ? trail.slice(0, -1) : trail;
  const beneath = isOnServer(trail[0].room, room) ? others : [last(isOnServerOf(room))];
  return above(PERMALINK)(room, {trail: beneath});
}

/** A notice closes what lies above the thread if that is open, and else everything. */
function toNoticedThread(room: Room, {trail, isWide, last}: Place): Trail {
  const openAt = trail.findLastIndex((page) => page.kind === THREAD && page.room === room);
  if (openAt >= 0) {
    return trail.slice(0, openAt + 1);
  }
  if (!isWide) {
    return above(THREAD)(room, {trail: [{kind: LIST, room}]});
  }
  const panes = isOnServer(trail[0].room, room) ? panesOf(trail) : [last(isOnServerOf(room))];
  const isTeamShown = isInTeam(panes[panes.length - 1].room, room);
  return above(THREAD)(room, {trail: isTeamShown ? panes : above(THREADS)(room, {trail: panes})});
}

/** The next start opens the thread that was open, or else the channel. */
function toLastViewed(_room: Room, {trail, isWide}: Place): Trail {
  const pane = trail.findLast(isPane);
  const thread = trail.findLast(({kind}) => kind === THREAD);
  return isWide ? [pane, thread].filter(isPresent) : [trail[0], thread ?? pane].filter(isPresent);
}

/** What shows the channel closes, and beside the list the last other one takes its place. */
function withoutChannel(room: Room, {trail, isWide, last}: Place): Trail {
  const pane = trail.findLast(isPane);
  if (pane?.kind !== CHANNEL || pane.room !== room) {
    return trail.filter((page) => page.kind !== THREAD || page.room !== room);
  }
  const next = (page: Page) => isInTeam(page.room, room) && !(page.kind === CHANNEL && page.room === room);
  return isWide ? [...panesOf(trail), last(next)] : [trail[0]];
}

/** Another server takes the place of one that was shown. */
const withoutServer = (room: Room, {trail, last}: Place): Trail =>
  isOnServer(trail[0].room, room) ? [last((page) => !isOnServer(page.room, room))] : trail;

const press = (nameOf: (room: Room) => string) => (hands: Hands, room: Room, kind: Kind) =>
  hands.press(nameOf(room), kind);

const openTab = (name: string, kind: Kind): Move => ({
  on: [LIST],
  to: isSame,
  act: (hands) => hands.press(`tab_bar.${name}.tab`),
  lead: above(kind),
});

const MOVES: Record<string, Move> = {
  'a channel in the list': {on: [LIST], to: isInTeam, act: press(rowOf), lead: atHome(CHANNEL)},
  'a channel in the finder': {
    on: [LIST],
    to: isOnServer,
    act: (hands, {name}) => hands.find(name),
    lead: atHome(CHANNEL),
  },
  'the threads': {on: [LIST], to: isInTeam, act: press(() => 'channel_list.threads.button'), lead: atHome(THREADS)},
  'the mentions': openTab('mentions', 'mentions.screen'),
  'the saved messages': openTab('saved_messages', 'saved_messages.screen'),
  'another team': {
    on: [LIST],
    to: (here, room) => isOnServer(here, room) && !isInTeam(here, room),
    act: press(({teamId}) => `team_sidebar.team_item.${teamId}`),
    lead: (room, {trail, isWide, last}) => [
      ...(isWide ? panesOf(trail) : []),
      last((page) => isInTeam(page.room, room)),
    ],
  },
  'another server': {
    on: [LIST],
    to: (here, room) => !isOnServer(here, room),
    async act(hands, {server}) {
      await hands.press('channel_list.servers.server_icon');
      await hands.press(String(server.state.config.SiteName));
    },
    lead: (room, {last}) => [last(isOnServerOf(room))],
  },
  'a message': {on: PANES, to: isSame, act: press(about), lead: above(THREAD)},
  'a message of a collection': {on: COLLECTIONS, to: isSame, act: press(about), lead: above(PERMALINK)},
  'a linked message': {
    on: [PERMALINK],
    to: isSame,
    act: press(about),
    lead: (room, {trail}) => above(THREAD)(room, {trail: trail.slice(0, -1)}),
  },
  'the channel of a linked message': {
    on: [PERMALINK],
    to: isSame,
    act: press(() => 'Jump to recent messages'),
    lead: atHome(CHANNEL),
  },
  'an author': {on: WITH_MESSAGES, to: isSame, act: press(() => 'Bob Baker'), lead: above('user_profile.screen')},
  'a picture': {on: WITH_MESSAGES, to: isSame, act: press(({name}) => `${name}.png`), lead: above('gallery')},
  'the info of a channel': {
    on: [CHANNEL],
    to: isSame,
    async act(hands, _room, kind) {
      await hands.press('Channel actions', kind);
      await hands.press('View info');
    },
    lead: above('channel_info.screen'),
  },
  'the pinned messages': {
    on: ['channel_info.screen'],
    to: isSame,
    act: press(() => 'Pinned Messages'),
    lead: above('pinned_messages.screen'),
  },
  'a hashtag': {
    on: [CHANNEL, THREAD],
    to: isSame,
    act: press(hashtag),
    lead: (room, {trail, isWide}) =>
      above('search_messages.screen')(room, {trail: isWide ? panesOf(trail) : [trail[0]]}),
  },
  'a link to a message': {on: WITH_MESSAGES, to: isOther, act: press(toMessage), lead: toPermalink},
  'a link to a channel': {on: WITH_MESSAGES, to: isOther, act: press(toChannel), lead: atHome(CHANNEL)},
  'a link to a message in another app': {
    async act(hands, room) {
      await hands.followLink(permalinkOf(room));
      // The same message may have been shown already.
      await delay(LOOK_MS);
    },
    lead: toPermalink,
  },
  'a link to a channel in another app': {
    act: (hands, room) => hands.followLink(addressOf(room)),
    lead: atHome(CHANNEL),
  },
  'a new start': {to: isSame, act: (hands) => hands.restart(false), lead: toLastViewed},
  'a new start without a network': {to: isSame, act: (hands) => hands.restart(true), lead: toLastViewed},
  'the loss of a channel': {
    on: [CHANNEL, THREAD],
    // Nobody can leave the town square.
    to: (here, room) => isSame(here, room) && room.server.state.channels.require(room.id).name !== 'town-square',
    async act(hands, {server, id}) {
      const alice = server.as('alice');
      alice.leave(id);
      await hands.answer('OK');
      alice.join(id);
      await delay(LOOK_MS);
    },
    lead: withoutChannel,
  },
  [SESSION_END]: {
    async act(hands, {server}) {
      server.endSessions('alice');
      server.dropSockets();
      await hands.answer('Not now');
    },
    lead: withoutServer,
  },
  [LOGOUT]: {
    on: [LIST],
    to: isSame,
    async act(hands) {
      await hands.press('tab_bar.account.tab');
      await hands.press('account.logout.option');
      await hands.answer('Log out');
    },
    lead: withoutServer,
  },
  [NEW_SESSION]: {
    act: (hands, {server}) => hands.signIn(server),
    lead: (room, {last}) => [last(isOnServerOf(room))],
  },
  'a notice of a message': {act: (hands, room) => hands.tapNotice(room, ''), lead: atHome(CHANNEL)},
  'a notice of an answer': {act: (hands, room) => hands.tapNotice(room, room.rootId), lead: toNoticedThread},
};

/** Gives two servers, of which the first gets a second team, six rooms. */
export function furnish(north: ChatServer, south: ChatServer): Room[] {
  const yard = north.addTeam({name: 'yard', display_name: 'Yard'});
  north.addChannel({name: 'shed', team_id: yard.id});
  Object.assign(north.state.config, {SiteName: 'North', EnablePermalinkPreviews: 'false'});
  Object.assign(south.state.config, {SiteName: 'South', EnablePermalinkPreviews: 'false'});
  const channels = [north, south].flatMap((server) =>
    server.state.channels.all().map((channel) => ({server, channel})),
  );
  const rooms = channels.map(({server, channel}, index): Room => {
    const {id, team_id, display_name: name} = Object.assign(channel, {display_name: NAMES[index]});
    const file = server.addFile(`${name}.png`, drawLandscape(300, 200));
    const {id: rootId} = server.as('bob').post(id, '', {file_ids: [file.id], is_pinned: true});
    return {server, teamId: team_id, id, name, rootId};
  });
  for (const room of rooms) {
    const {server, id, rootId} = room;
    const links = rooms.flatMap((other) => [
      `[${toChannel(other)}](${addressOf(other)})`,
      `[${toMessage(other)}](${permalinkOf(other)})`,
    ]);
    const message = [about(room), ...links, hashtag(room), '@alice'].join('\n\n');
    server.addPost({id: rootId, channel_id: id, message});
    server.as('alice').reply(rootId, answer(room));
    const saved = {user_id: 'user', category: 'flagged_post', name: rootId, value: 'true'};
    server.as('alice').request('PUT', '/api/v4/users/me/preferences', [saved]);
  }
  return rooms;
}

/** Begins at the first room's team. After each step the page is the expected one, and gets what is written there. */
export async function roam(choose: Choose, hands: Hands, rooms: Room[], steps: number): Promise<void> {
  let {isWide} = hands;
  // Each server begins with its first team, and each team with its first room.
  const atFirst = rooms.map((room): Page => ({kind: isWide ? CHANNEL : LIST, room})).reverse();
  const shown = [...atFirst];
  const last: Place['last'] = (test) => shown.findLast(test) as Page;
  let trail: Trail = [last(() => true)];
  let signedOutOf: ChatServer | undefined;
  const story: string[] = [];

  async function goOn() {
    const here = trail[trail.length - 1];
    if (trail.length > 1 && choose([true, false, false])) {
      story.push('Back');
      await hands.goBack();
      await delay(LOOK_MS);
      trail = trail.slice(0, -1);
      return;
    }
    const reached = isWide && isPane(here) ? [LIST as Kind, here.kind] : [here.kind];
    const offers = Object.entries(MOVES).flatMap(([name, {on = reached, to = () => true, ...move}]) => {
      const kind = reached.find((one) => on.includes(one));
      const isOffered = ({server}: Room) =>
        ENDS.includes(name) ? !signedOutOf : (server === signedOutOf) === (name === NEW_SESSION);
      const targets = rooms.filter((room) => isOffered(room) && to(here.room, room));
      return kind && targets.length > 0 ? [{name, kind, targets, ...move}] : [];
    });
    const {name, kind, targets, act, lead} = choose(offers);
    const room = choose(targets);
    story.push(`${name}: ${room.name}`);
    await act(hands, room, kind);
    if (name === NEW_SESSION) {
      signedOutOf = undefined;
      shown.push(...atFirst.filter(isOnServerOf(room)));
    } else if (ENDS.includes(name)) {
      signedOutOf = room.server;
    }
    trail = lead(room, {trail, isWide, last});
  }

  /**
   * Looks at the page in the other width, and comes back. What is on top stays so. The pane beside the list forgets
   * what it has shown before.
   */
  async function lookInOtherWidth(step: number) {
    const before = trail;
    for (const width of ['the other width', 'the usual width']) {
      story.push(width);
      await hands.turn?.();
      isWide = !isWide;
      trail = isWide ? before.slice(Math.max(0, before.findLastIndex(isPane))) : before;
      await lookAndWrite(`${step} in ${width}`);
    }
  }

  async function lookAndWrite(step: string) {
    const pages = trail.slice(isWide && trail.at(-1)?.kind === THREAD && isPane(trail[trail.length - 2]) ? -2 : -1);
    const expected = pages.map(({kind, room}) => ({kind, text: expect.stringContaining(SHOWN[kind](room))}));
    await eventually(async () => expect((await hands.look()).slice(-pages.length)).toEqual(expected), SOON);
    const {kind, room} = trail[trail.length - 1];
    if (kind === CHANNEL || kind === THREAD) {
      const message = `Step ${step}`;
      await hands.write(message, kind);
      const sent = () => room.server.state.posts.all().filter((post) => post.message === message);
      const place = {channel_id: room.id, root_id: kind === THREAD ? room.rootId : ''};
      await eventually(() => expect(sent()).toMatchObject([place]), SOON);
    }
  }

  try {
    for (let step = 1; step <= steps; step++) {
      await goOn();
      shown.push(isWide ? (trail.findLast(isPane) as Page) : trail[0]);
      await lookAndWrite(String(step));
      // Beside the list, threads that nobody has touched since an earlier turn count as not opened.
      const canTurn = hands.turn && ![LIST, isWide && THREADS].includes(trail[trail.length - 1].kind);
      if (canTurn && choose([true, false, false, false, false])) {
        await lookInOtherWidth(step);
      }
    }
  } catch (error) {
    const due = trail.map(({kind, room}) => `${kind} (${room.name})`);
    (error as Error).stack += `\n\nThe steps were:\n${story.join('\n')}\n\nBack would lead through:\n${due.join('\n')}`;
    throw error;
  }
}

function about({name}: Room) {
  return `About the ${name}`;
}

function answer({name}: Room) {
  return `Answer in the ${name}`;
}

function hashtag({name}: Room) {
  return `#${name.toLowerCase()}`;
}

function toMessage({name}: Room) {
  return `words in the ${name}`;
}

function toChannel({name}: Room) {
  return `to the ${name}`;
}

/**
 * The test id of the room's row. Its name is not enough: in a wide window, that also stands in the header beside the
 * list.
 */
function rowOf({server, id}: Room) {
  return `channel_list.channel_item.${server.state.channels.require(id).name}`;
}

function addressOf({server: {state, url}, teamId, id}: Room) {
  return `${url}/${state.teams.require(teamId).name}/channels/${state.channels.require(id).name}`;
}

function permalinkOf({server: {state, url}, teamId, rootId}: Room) {
  return `${url}/${state.teams.require(teamId).name}/pl/${rootId}`;
}
