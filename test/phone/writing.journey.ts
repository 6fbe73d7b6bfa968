import {setTimeout} from 'node:timers/promises';

import {eventually} from '@test/eventually';

import {Phone, startServer} from './kit';

const FIELD = 'channel.post_draft.post.input';

test('letters that a busy phone adds to a message that was just sent begin the next one', async () => {
  const server = await startServer();
  const phone = new Phone();
  await phone.signIn(server, 'alice');
  await phone.call('openChannel', 'channel');
  await phone.enter(FIELD, 'Hello');
  await phone.press('Send');
  const text = () => phone.app.views.find(({props}) => props.testID === FIELD).at(-1)?.props.text;
  await eventually(() => expect(text()).toBe(''));
  await phone.enter(FIELD, 'Hello?');
  await phone.enter(FIELD, 'Hello??');
  await eventually(() => expect(text()).toBe('??'));
  await phone.press('Send');
  const sent = () => server.state.postsInChannel.of('channel').map(({message}) => message);
  await eventually(() => expect(sent()).toEqual(['Hello', '??']));
});

test('what a suggestion has put in can be shortened at once', async () => {
  const server = await startServer();
  const phone = new Phone();
  await phone.signIn(server, 'alice');
  await phone.call('openChannel', 'channel');
  await phone.enter(FIELD, '@her');
  await phone.press('autocomplete.special_mention_item.here');
  const text = () => phone.app.views.find(({props}) => props.testID === FIELD).at(-1)?.props.text;
  await eventually(() => expect(text()).toBe('@here '));
  await phone.enter(FIELD, '@here');
  await phone.enter(FIELD, '@here,');
  await eventually(() => expect(text()).toBe('@here,'));
});

/** A composer in which somebody types, letter by letter, as fast as people do. */
async function openComposer() {
  const server = await startServer();
  const phone = new Phone();
  await phone.signIn(server, 'alice');
  await phone.call('openChannel', 'channel');
  await phone.sees(FIELD);
  const {textFields, emit, find, work} = phone.app.views;
  const field = () => find(({props}) => props.testID === FIELD)[0];
  emit(field(), 'topFocus', {target: field().tag});
  async function type(text: string) {
    for (const letter of text) {
      textFields.type(field(), letter);
      await setTimeout(150);
    }
  }
  return {server, phone, type, work, textFields, field};
}

test('what is typed after a name that was chosen in the middle follows it', async () => {
  const {phone, type, textFields, field} = await openComposer();
  await type(' could you look?');
  textFields.touch(field(), 0);
  await type('@chan');
  await phone.press('autocomplete.special_mention_item.channel');
  await eventually(() => expect(textFields.read(field()).text).toBe('@channel  could you look?'));
  await type('all');
  expect(textFields.read(field()).text).toBe('@channel all could you look?');
});

test('no earlier message comes back in the next ones, however busy the phone is', async () => {
  const {server, phone, type, work} = await openComposer();
  Object.assign(work, {letterMs: 80, pressMs: 800});
  const messages = ['Good morning', 'ok', 'no', 'yes of course', 'thanks', 'bye'];
  for (const message of messages) {
    await type(message);
    await phone.press('channel.post_draft.send.button', {byScreenReader: true});
  }
  const sent = () => server.state.postsInChannel.of('channel').map(({message}) => message);
  await eventually(() => expect(sent()).toEqual(messages), {pauseMs: 100, times: 100});
});
