import {existsSync, mkdirSync} from 'node:fs';
import {join} from 'node:path';
import {setTimeout} from 'node:timers/promises';

import type {ChatServer} from '@chat_server/server';
import {eventually} from '@test/eventually';

import {Phone, startServer} from './kit';
import {type Push, pushOf} from './notices';
import type {App} from './phone';

/** For checks that send a push each time. */
const SLOWLY = {pauseMs: 500, times: 60};

/** A phone that is signed in to these servers and shows the last. After a second start it has its push token. */
async function signedInPhone(...servers: ChatServer[]) {
  const phone = new Phone();
  for (const server of servers) {
    await phone.signIn(server, 'alice');
  }
  phone.restart();
  await phone.sees('channel_list.channel_item.channel');
  await eventually(() => expect(phone.notices.kinds.size).toBe(1));
  return phone;
}

/** Posts as bob, and sends the phone the push of that message. */
function write(server: ChatServer, phone: Phone, message: string, fields: Push = {}): void {
  const channelId = fields.channel_id ?? 'channel';
  const {id} = server.as('other').post(channelId, message, {root_id: fields.root_id ?? ''});
  phone.notices.push(pushOf(server, {post_id: id, message, ...fields}));
}

const shown = (phone: Phone) => phone.notices.list().map(({title, text, subtitle}) => [title, text, subtitle]);

async function settled(phone: Phone) {
  await eventually(() => expect(phone.notices.isBusy()).toBe(false));
}

test('a notice says where and on which server, and signing out there leaves none, however they named it', async () => {
  const other = await startServer();
  Object.assign(other.state.config, {SiteName: 'Harbour'});
  const server = await startServer();
  const phone = await signedInPhone(other, server);
  phone.end();
  write(server, phone, 'Are you there?');
  write(server, phone, 'Hello?', {server_url: server.url});
  write(other, phone, 'Ahoy');
  phone.notices.push(pushOf(other, {sub_type: 'calls', message: 'x', post_id: 'call'}));
  phone.notices.push(pushOf(other, {type: 'clear', channel_id: 'town-square', message: 'x'}));
  const name = String(server.state.config.SiteName);
  const ofOther = [
    ['Channel', 'Ahoy', 'Harbour'],
    ['Channel', 'A call has started', 'Harbour'],
  ];
  expect(shown(phone)).toEqual([['Channel', 'Are you there?', name], ['Channel', 'Hello?', name], ...ofOther]);
  expect(phone.notices.list()[0]).toMatchObject({kind: 'Messages', actions: ['Reply']});
  phone.notices.push(pushOf(server, {channel_id: '', message: 'This is a test'}));
  expect(phone.notices.list().at(-1)).toMatchObject({text: 'This is a test', actions: []});

  phone.restart();
  await phone.sees('channel_list.channel_item.channel');
  phone.app.leave();
  const signingOut = phone.call('signOut');
  for (let count = 0; count < 20; count++) {
    write(server, phone, 'This was on its way');
    await setTimeout(20);
  }
  await signingOut;
  await eventually(() => expect(shown(phone)).toEqual(ofOther));
  await eventually(() => {
    write(server, phone, 'Still there?');
    expect(shown(phone)).toEqual(ofOther);
  }, SLOWLY);
});

test('the ended app fetches what is new, which stands there without a network, and starts properly afterwards', async () => {
  const server = await startServer();
  const phone = await signedInPhone(server);
  phone.end();
  server.reset();
  write(server, phone, 'Are you there?');
  await settled(phone);
  // A whole synchronisation would take some thirty requests. The first few of the ended app's own may still arrive.
  expect(server.requests.length).toBeLessThan(15);
  expect(server.isConnected('user')).toBe(false);

  phone.app.open();
  await phone.press('channel_list.channel_item.channel');
  await phone.sees('Are you there?');
  server.as('other').post('channel', 'Good');
  await phone.sees('Good');

  const root = server.addPost({channel_id: 'town-square', message: 'Lunch?'});
  phone.end();
  write(server, phone, 'Hello?');
  write(server, phone, 'At noon', {channel_id: 'town-square', root_id: root.id});
  await settled(phone);
  phone.end();
  await server.stop();
  phone.notices.tap(await phone.notice('Hello?'));
  phone.start();
  await phone.sees('channel.post_draft.post.input');
  await phone.sees('Hello?');
  phone.app.leave();
  phone.notices.tap(await phone.notice('At noon'));
  phone.app.comeBack();
  await phone.sees('thread.post_draft.post.input');
  await phone.sees('At noon');
});

test('what was read elsewhere leaves the list of the ended app, a thread apart from its channel', async () => {
  const server = await startServer();
  const phone = await signedInPhone(server);
  const root = server.addPost({channel_id: 'channel', message: 'Lunch?'});
  phone.end();
  write(server, phone, 'Are you there?');
  write(server, phone, 'At noon', {root_id: root.id});
  phone.notices.push(pushOf(server, {type: 'clear'}));
  await setTimeout(10);
  write(server, phone, 'One more thing');
  const texts = () => phone.notices.list().map(({text}) => text);
  await eventually(() => expect(texts()).toEqual(['At noon', 'One more thing']));
  phone.notices.push(pushOf(server, {type: 'clear', root_id: root.id}));
  await eventually(() => expect(texts()).toEqual(['One more thing']));

  // The push that clears the notices can get lost. Then the app finds out when it is opened.
  write(server, phone, 'Hello?', {channel_id: 'town-square'});
  await settled(phone);
  server.as('user').request('POST', '/api/v4/channels/members/me/view', {channel_id: 'channel'});
  phone.app.open();
  await eventually(() => expect(texts()).toEqual(['Hello?']));
});

test('after many messages the newest still shows, and the call before them', async () => {
  const server = await startServer();
  const phone = await signedInPhone(server);
  phone.end();
  phone.notices.push(pushOf(server, {sub_type: 'calls', post_id: 'call'}));
  await settled(phone);
  server.reset();
  for (const message of Array.from({length: 3}).flatMap(() => Array.from({length: 10}, (_, count) => `${count}`))) {
    write(server, phone, message);
  }
  await settled(phone);
  write(server, phone, 'Are you there?');
  const texts = phone.notices.list().map(({text}) => text);
  expect([texts.at(0), texts.at(-1)]).toEqual(['A call has started', 'Are you there?']);
  expect(server.requests.length).toBeLessThan(10);
});

test.each([
  {name: 'ended', close: (app: App) => app.end(), open: (app: App) => app.open()},
  {name: 'hidden', close: (app: App) => app.leave(), open: (app: App) => app.comeBack()},
])('the $name app signs out of a session that the server has ended, and says so', async ({close, open}) => {
  const server = await startServer();
  const phone = await signedInPhone(server);
  const pictures = join(phone.home, 'cache/image_manager_disk_cache');
  mkdirSync(pictures, {recursive: true});
  close(phone.app);
  write(server, phone, 'Are you there?');
  phone.notices.push(pushOf(server, {type: 'session', message: 'Log in again'}));
  await settled(phone);
  expect(shown(phone)).toHaveLength(2);
  server.endSessions('alice');
  phone.notices.push(pushOf(server, {type: 'session', message: 'Log in again'}));
  await settled(phone);
  await eventually(() => expect(shown(phone)).toMatchObject([['Session Expired', expect.anything(), undefined]]));
  await eventually(() => expect(existsSync(pictures)).toBe(false));
  open(phone.app);
  await phone.sees('server_form.server_url.input');
  expect(phone.screen()).toContain(server.url);
});

test('a reply goes out once from the ended app, into its thread, and over a line that breaks', async () => {
  const server = await startServer();
  const phone = await signedInPhone(server);
  const root = server.addPost({channel_id: 'channel', message: 'Lunch?'});
  phone.end();
  write(server, phone, 'At noon', {root_id: root.id});
  await settled(phone);
  phone.end();
  server.drop('POST /api/v4/posts', {times: 1});
  const answered = await phone.notice('At noon');
  await setTimeout(10);
  write(server, phone, 'Or at one?', {root_id: root.id});
  phone.notices.reply(answered, 'Fine');
  const mine = () => server.state.postsInChannel.of('channel').filter(({message}) => message === 'Fine');
  await eventually(() => expect(mine()).toMatchObject([{user_id: 'user', root_id: root.id}]));
  await settled(phone);
  expect(phone.notices.list().map(({text}) => text)).toEqual(['Or at one?']);

  // An app that is in the background but still runs hears of a reply in two ways.
  phone.app.open();
  await phone.sees('channel_list.channel_item.channel');
  phone.app.leave();
  write(server, phone, 'Or at two?');
  phone.notices.reply(await phone.notice('Or at two?'), 'Fine');
  await eventually(() => expect(mine()).toHaveLength(2));
  await settled(phone);
  expect(mine()).toHaveLength(2);
});

test('a reply is sent though the push service was out of reach at the start', async () => {
  const server = await startServer();
  const phone = new Phone();
  phone.notices.isPushServiceDown = true;
  await phone.signIn(server, 'alice');
  phone.restart();
  await phone.sees('channel_list.channel_item.channel');
  await eventually(() => expect(phone.notices.kinds.size).toBe(1));
  phone.notices.tellToken();
  const devices = () => [...server.state.sessions.values()].map(({device_id}) => device_id);
  await eventually(() => expect(devices()).toEqual([expect.stringContaining('phone-token')]));
  phone.end();
  write(server, phone, 'Are you there?');
  phone.notices.reply(await phone.notice('Are you there?'), 'On my way');
  const messages = () => server.state.postsInChannel.of('channel').map(({message}) => message);
  await eventually(() => expect(messages()).toContain('On my way'));
});

test('an urgent message that rings again can be opened and answered each time', async () => {
  const server = await startServer();
  const phone = await signedInPhone(server);
  const {id} = server.as('other').post('channel', 'Hurry', {root_id: ''});
  const ring = () => {
    phone.notices.push(pushOf(server, {post_id: id, message: 'Hurry'}));
    return phone.notice('Hurry');
  };
  phone.end();
  const notice = await ring();
  await settled(phone);
  phone.end();
  phone.notices.tap(notice);
  phone.start();
  await phone.sees('channel.post_draft.post.input');
  phone.app.emit('hardwareBackPress', null);
  await eventually(() => expect(phone.screen()).not.toContain('channel.post_draft.post.input'));

  phone.app.leave();
  const mine = () => server.state.postsInChannel.of('channel').filter(({message}) => message === 'Coming');
  for (const count of [1, 2]) {
    phone.notices.reply(await ring(), 'Coming');
    await eventually(() => expect(mine()).toHaveLength(count));
    await settled(phone);
  }
  phone.notices.tap(await ring());
  phone.app.comeBack();
  await phone.sees('channel.post_draft.post.input');
});

test('however often the app is left, one notice waits for the end of the session, and none after signing out', async () => {
  const phone = await signedInPhone(await startServer());
  for (let count = 0; count < 3; count++) {
    phone.app.leave();
    await setTimeout(300);
    phone.app.comeBack();
  }
  phone.app.leave();
  await eventually(() => expect(phone.notices.scheduled.size).toBe(1));
  phone.app.comeBack();
  await phone.call('signOut');
  await eventually(() => expect(phone.notices.scheduled.size).toBe(0));
});

test('a reply that cannot be sent stands in its channel, and a notice says so', async () => {
  const server = await startServer();
  const phone = await signedInPhone(server);
  phone.end();
  write(server, phone, 'Are you there?');
  await settled(phone);
  phone.end();
  await server.stop();
  phone.notices.reply(await phone.notice('Are you there?'), 'On my way');
  const notice = await phone.notice('Message not sent: On my way');
  phone.end();
  phone.notices.tap(notice);
  phone.start();
  await phone.sees('channel.post_draft.post.input');
  await phone.sees('On my way');
  expect(phone.app.alerts).toEqual([]);
});

test('behind a gate a notice tells nothing and takes no reply, and one typed before is not sent', async () => {
  const server = await startServer();
  const phone = await signedInPhone(server);
  phone.app.leave();
  write(server, phone, 'Are you there?');
  const notice = await phone.notice('Are you there?');
  phone.app.comeBack();
  await eventually(() => expect(server.isConnected('user')).toBe(true));
  const openLooks = phone.notices.looks();
  server.configure({MobileEnableBiometrics: 'true'});
  await eventually(() => expect(phone.notices.looks()).not.toBe(openLooks));
  phone.app.leave();
  await eventually(() => {
    write(server, phone, 'The code is 1234');
    expect(phone.notices.list().at(-1)).toMatchObject({title: '', text: 'New message', actions: []});
  }, SLOWLY);
  phone.notices.reply(notice, 'On my way');
  await phone.notice('Message not sent: On my way');
  expect(server.state.postsInChannel.of('channel').map(({message}) => message)).not.toContain('On my way');
});

test('the open app sounds for what its user does not see, and a tap leads there from wherever they are', async () => {
  const server = await startServer();
  server.as('user').request('PUT', '/api/v4/channels/town-square/members/user/notify_props', {mark_unread: 'mention'});
  const phone = await signedInPhone(server);
  await phone.press('channel_list.channel_item.channel');
  await phone.sees('channel.post_draft.post.input');
  server.as('other').post('channel', 'You see this');
  await phone.sees('You see this');
  phone.notices.push(pushOf(server, {message: 'You see this'}));
  write(server, phone, 'This is muted', {channel_id: 'town-square'});
  phone.notices.push(pushOf(server, {type: 'clear'}));
  const root = server.addPost({channel_id: 'channel', message: 'Lunch?'});
  phone.notices.isSilenced = true;
  write(server, phone, 'At eleven', {root_id: root.id});
  await phone.sees('At eleven');
  await setTimeout(500);
  phone.notices.isSilenced = false;
  write(server, phone, 'At noon', {root_id: root.id});
  await phone.sees('At noon');
  await eventually(() => expect(phone.notices.alarms).toBe(1));
  expect(shown(phone)).toEqual([]);

  phone.app.leave();
  write(server, phone, 'Hello?', {channel_id: 'town-square', channel_name: 'Town Square'});
  phone.notices.tap(await phone.notice('Hello?'));
  phone.app.comeBack();
  await phone.sees('Hello?');
});
