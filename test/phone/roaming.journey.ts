import {setTimeout} from 'node:timers/promises';

import type {ChatServer} from '@chat_server/server';
import {chooser, seedsOr} from '@test/chance';
import {eventually} from '@test/eventually';
import {furnish, type Hands, roam} from '@test/roaming';

import {Phone, startServer} from './kit';
import {pushOf} from './notices';
import type {View} from './views';

const STEPS = 25;
/** The app first looks for half a second whether the tap has started it. */
const TAP_MS = 600;
const STORED_MS = 500;

test.each(seedsOr('1'))('each step leads where it says, and Back to where one was (seed %i)', async (seed) => {
  const [north, south] = [await startServer(), await startServer()];
  const rooms = furnish(north, south);
  const phone = new Phone();
  await phone.signIn(south, 'alice');
  await phone.signIn(north, 'alice');
  // After a second start it has its push token.
  phone.restart();
  await phone.sees('channel_list.channel_item.channel');
  await eventually(() => expect(phone.notices.kinds.size).toBe(1));
  await roam(chooser(seed), handsOn(phone, [north, south]), rooms, STEPS);
  expect(phone.app.alerts).toEqual([]);
});

function handsOn(phone: Phone, servers: ChatServer[]): Hands {
  return {
    isWide: false,
    press: (name) => phone.press(name),
    goBack: async () => phone.app.emit('hardwareBackPress', null),
    async tapNotice({server, teamId, id}, rootId) {
      phone.app.leave();
      const message = `News ${Math.random()}`;
      const {id: postId} = server.as('bob').post(id, message, {root_id: rootId});
      phone.notices.push(pushOf(server, {team_id: teamId, channel_id: id, root_id: rootId, post_id: postId, message}));
      phone.notices.tap(await phone.notice(message));
      phone.app.comeBack();
      await setTimeout(TAP_MS);
    },
    followLink: async (address) => phone.app.emit('url', {url: address.replace('http:', 'tavrinelle:')}),
    async find(name) {
      await phone.press('Find channels...');
      await phone.enter('find_channels.search_bar.search.input', name);
      // The field itself also shows the name.
      const shown = () => phone.screen('find_channels.screen').filter((text) => text === name);
      await eventually(() => expect(shown().length).toBeGreaterThan(1));
      await phone.press(name, {page: 'find_channels.screen'});
    },
    async answer(button) {
      await eventually(() => expect(phone.app.alerts).toHaveLength(1));
      phone.app.pressInAlert(button);
    },
    async restart(isOffline) {
      // Nobody ends an app that they have not left. It stores what is open a moment after it shows.
      phone.app.leave();
      await setTimeout(STORED_MS);
      await Promise.all(isOffline ? servers.map((server) => server.stop()) : []);
      phone.restart();
      await eventually(() => expect(phone.screen()).not.toEqual([]));
      await Promise.all(isOffline ? servers.map((server) => server.start()) : []);
    },
    signIn: (server) => phone.signIn(server, 'alice'),
    async write(text, kind) {
      const composer = kind.replace('screen', 'post_draft');
      await phone.enter(`${composer}.post.input`, text);
      await phone.press(`${composer}.send.button`);
    },
    async look() {
      const views = phone.app.views
        .find(() => true)
        .slice(0, 1)
        .flatMap(uncovered);
      const kind = views.findLast(({props}) => /\.screen$|^gallery$/.test(String(props.testID)))?.props.testID;
      const texts = views.flatMap(({props: {text}}) => (typeof text === 'string' ? text : []));
      return [{kind: String(kind), text: texts.join(' ')}];
    },
  };
}

/** The view and what is in it, without the screens and tabs that others cover. */
function uncovered(view: View): View[] {
  const {name, props, children} = view;
  const shown = name === 'RNSScreenStack' ? children.slice(-1) : children;
  return props.activityState === 0 ? [] : [view, ...shown.flatMap(uncovered)];
}
