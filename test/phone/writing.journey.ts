import {setTimeout} from 'node:timers/promises';

import {fillServer, type Hands, writeBusily} from '@test/busy_writer';
import {chooser, seedsOr} from '@test/chance';
import {eventually} from '@test/eventually';

import {type Phone, signedInPhone, startServer} from './kit';

const FIELD = 'channel.post_draft.post.input';

/** How long scripts take for a letter and for a press. */
const BUSY = [
  {letterMs: 0, pressMs: 0},
  {letterMs: 20, pressMs: 300},
  {letterMs: 80, pressMs: 800},
  {letterMs: 150, pressMs: 2000},
];
const WORDS = ['ok', 'no', 'a', 'Good', 'Good morning', 'thanks', '👍', 'chan'];

test.each(seedsOr('1-4'))('what somebody writes on a busy phone arrives as it was meant (seed %d)', async (seed) => {
  const choose = chooser(seed);
  const {server, phone} = await signedInPhone();
  await phone.call('openChannel', 'channel');
  await phone.sees(FIELD);
  const {textFields, find, work} = phone.app.views;
  const field = () => find(({props}) => props.testID === FIELD)[0];
  textFields.touch(field());
  Object.assign(work, choose(BUSY));

  const sent: string[] = [];
  let [before, after] = ['', ''];
  async function type(letters: string, replaced = 0) {
    textFields.type(field(), letters, replaced);
    before = before.slice(0, before.length - replaced) + letters;
    await setTimeout(choose([40, 80, 150, 300]));
  }
  async function typeWord(word: string) {
    if (choose([true, false])) {
      // The whole word at once, as by a suggestion of the keyboard.
      await type(word);
    } else {
      for (const letter of word) {
        await type(letter);
      }
    }
    await type(' ');
  }
  const press = (name: string) => phone.press(name, {byScreenReader: true});

  const ACTIONS = {
    write: () => typeWord(choose(WORDS)),
    async correct() {
      await type('x');
      await type('', 1);
    },
    async mention() {
      await type('@');
      await type('h');
      await type('e');
      // Waits for the busy scripts: until then, suggestions for an earlier name may still show.
      await setTimeout(Math.max(0, work.endsAt - Date.now()));
      await press('autocomplete.special_mention_item.here');
      before = `${before.slice(0, -3)}@here `;
      await setTimeout(choose([0, 100, 500]));
    },
    async move() {
      // Nobody moves the cursor in a text that does not show yet.
      await eventually(() => expect(textFields.read(field()).text).toBe(before + after), {pauseMs: 50, times: 200});
      const text = before + after;
      const place = choose([0, text.indexOf(' ') + 1, text.length]);
      [before, after] = [text.slice(0, place), text.slice(place)];
      textFields.touch(field(), place);
    },
    async send() {
      if (before.trim()) {
        await choose([() => press('channel.post_draft.send.button'), async () => phone.app.tell('onEnter', {})])();
        sent.push((before + after).trim());
        [before, after] = ['', ''];
        await setTimeout(choose([0, 100, 500]));
      }
    },
  };
  for (let step = 0; step < 20; step++) {
    await ACTIONS[choose(['write', 'write', 'write', 'correct', 'mention', 'move', 'send', 'send'] as const)]();
  }
  await typeWord('bye');
  await ACTIONS.send();
  const arrived = () => server.state.postsInChannel.of('channel').map(({message}) => message.trim());
  await eventually(() => expect(arrived()).toEqual(sent), {pauseMs: 100, times: 200});
});

test.each(seedsOr('1'))('what somebody writes on pages upon pages goes where it was meant (seed %d)', async (seed) => {
  const server = await startServer();
  const choose = chooser(seed);
  fillServer(server, choose);
  const {phone} = await signedInPhone(server);
  await phone.call('openChannel', 'channel');
  await phone.sees(FIELD);
  await writeBusily(server, handsOn(phone), choose);
});

function handsOn(phone: Phone): Hands {
  const {textFields, emit} = phone.app.views;
  const field = () => phone.find(({name}) => name === 'AndroidTextInput').at(-1)!;
  /** Touches the text field, once it shows what the app has: nobody writes into a text before that. */
  async function touch(place?: number) {
    await eventually(() => expect(textFields.read(field()).text).toBe(field().props.text));
    textFields.touch(field(), place);
  }
  return {
    press: (name, page) => phone.press(name, {page}),
    async hold(name, page) {
      await phone.sees(name, page);
      const row = phone.find(({props}) => props.testID === name, page).at(-1);
      emit(row, 'topAccessibilityAction', {actionName: 'longpress', target: row?.tag});
    },
    sees: (name, page) => phone.sees(name, page),
    lacks: (page) => eventually(() => expect(phone.screen()).not.toContain(page)),
    read: async () => textFields.read(field()).text,
    async type(text) {
      if (!textFields.read(field()).hasFocus) {
        await touch();
      }
      for (const letter of text) {
        textFields.type(field(), letter);
        await setTimeout(30);
      }
    },
    async enter() {
      phone.app.tell('onEnter', {});
      // Letters that follow at once would overtake the Enter.
      await setTimeout(5);
    },
    putCaret: (edge) => touch(edge === 'start' ? 0 : undefined),
    paste: async (name) =>
      phone.app.tell('onFilesPasted', {tag: field().tag, addresses: [phone.otherApps.offer(name, 'A picture')]}),
    goBack: async () => phone.app.emit('hardwareBackPress', null),
    messages: async () => ((await phone.call('messages', 'channel')) as {text: string}[]).map(({text}) => text),
  };
}

test('Enter on real keys sends the text with a picture that the keyboard has put in', async () => {
  const {server, phone} = await signedInPhone();
  await phone.call('openChannel', 'channel');
  await phone.enter(FIELD, 'Look!');
  await phone.sees('channel.post_draft.send.button');
  const [{tag}] = phone.app.views.find(({props}) => props.testID === FIELD);
  phone.app.tell('onFilesPasted', {tag, addresses: [phone.otherApps.offer('waving.gif', 'A cat')]});
  // Enter does nothing until the file has arrived.
  phone.app.tell('onEnter', {});
  await phone.sees('waving.gif');
  await phone.sees('channel.post_draft.send.button');
  phone.app.tell('onEnter', {});
  const sent = () => server.state.postsInChannel.of('channel')[0];
  await eventually(() => expect(sent()).toMatchObject({message: 'Look!', file_ids: [expect.any(String)]}));
});
