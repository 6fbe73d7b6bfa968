import {answerAlert} from '@test/alerts';
import {stopClock} from '@test/clock';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {updateDraftMessage} from '@/actions/local/draft';
import {KeyboardStateProvider} from '@/components/composer/keyboard/provider';
import {PostDraft} from '@/components/composer/post_draft';
import {SECOND} from '@/constants/durations';
import {Screens} from '@/constants/screens';
import {getDraft} from '@/database/queries/draft';
import {testDevice} from '@/platform/testing';
import {getIntlShape} from '@/utils/intl';
import type {MarkedText} from '@/utils/marked_text';

import {startRewriting} from './rewriting';

const TEXT = 'One thing. And another.';
const SHORTER = 'One thing.';
const REQUEST = {message: TEXT, action: 'shorten', agentId: 'agent'};

const composerOf = (channelId: string) => (
  <KeyboardStateProvider enabled>
    <PostDraft
      channelId={channelId}
      containerHeight={800}
      isChannelScreen
      location={Screens.CHANNEL}
      portalName='host'
      testID='draft'
    />
  </KeyboardStateProvider>
);

const expectText = (text: string) =>
  waitFor(() => expect(screen.getByTestId('draft.post.input').props.value).toBe(text));
const press = async (button: string) => fireEvent.press(await screen.findByText(button));

async function setUp({text, picks}: MarkedText = {text: TEXT, picks: []}) {
  const signedIn = await signedInServer({
    prepare: ({state, ...server}) => {
      server.addAgent({id: 'agent'});
      state.agentPace = 0;
    },
  });
  const {server, serverUrl, database} = signedIn;
  await updateDraftMessage(serverUrl, 'channel', '', text, picks);
  renderInApp(composerOf('channel'), signedIn);
  await screen.findByTestId('draft.post.input');
  const rewrite = () => startRewriting({serverUrl, channelId: 'channel', rootId: ''}, REQUEST, getIntlShape());
  const begin = async () => {
    let rewriting = Promise.resolve();
    await act(async () => {
      rewriting = rewrite();
    });
    return {end: () => act(() => rewriting)};
  };
  const storedText = async () => (await getDraft(database, 'channel'))?.message;
  const sent = () => server.requests.filter((request) => request === 'POST /api/v4/posts');
  return {server, rewrite, begin, storedText, sent};
}

test.each([
  [{rewritten_text: 'Hello'}, 'Hello'],
  [{rewritten_text: '"Hello\\nthere"'}, 'Hello\nthere'],
  [{rewritten_text: '"'}, '"'],
  ['Hello', 'Hello'],
])('The answer %j gives %j, which can be taken back', async (body, text) => {
  const {server, rewrite} = await setUp();
  server.answerWith(200, '/rewrite', {body});
  await act(rewrite);
  await expectText(text);
  await press('Undo');
  await expectText(TEXT);
});

test.each([
  [200, {rewritten_text: ' '}, 'Received an invalid response from AI. Please try again.'],
  [200, {rewritten_text: '""'}, 'Received an invalid response from AI. Please try again.'],
  [200, {text: 'Hello'}, 'Received an invalid response from AI. Please try again.'],
  [500, {}, 'An error occurred while rewriting your message. Please try again.'],
])('The answer %i %j leaves the draft alone', async (status, body, message) => {
  const {server, rewrite} = await setUp();
  server.answerWith(status, '/rewrite', {body});
  await act(rewrite);
  expect(await answerAlert('OK')).toMatchObject({message});
  await expectText(TEXT);
});

test('An answer arrives in its own draft while the user writes elsewhere, and can be taken back there', async () => {
  const {server, begin, storedText, sent} = await setUp();
  const release = server.stall('/rewrite');
  const rewriting = await begin();
  await screen.findByText('Rewriting...');
  await act(async () => testDevice.keyboard.press('enter'));
  expect(sent()).toEqual([]);

  screen.rerender(composerOf('town-square'));
  await expectText('');
  expect(screen.queryByText('Rewriting...')).toBeNull();
  fireEvent.changeText(screen.getByTestId('draft.post.input'), 'for the square');
  await act(async () => testDevice.keyboard.press('enter'));
  await waitFor(() => expect(sent()).toHaveLength(1));
  release();
  await rewriting.end();
  await waitFor(async () => expect(await storedText()).toBe(SHORTER));

  screen.rerender(composerOf('channel'));
  await expectText(SHORTER);
  await press('Undo');
  await expectText(TEXT);
  expect(screen.queryByText('Undo')).toBeNull();
});

test.each([
  ['the rewritten text', [], 'Please, @anna.2, have a look.'],
  ['the text that Undo brings back', ['Undo'], 'ask @anna.2'],
])('Whoever was picked from a list is still meant in %s', async (_, buttons, message) => {
  const picks = [{name: 'Anna Le', username: 'anna.2', start: 4}];
  const {server, rewrite} = await setUp({text: 'ask @Anna Le', picks});
  server.answerWith(200, '/rewrite', {body: {rewritten_text: 'Please, @Anna Le, have a look.'}});
  await act(rewrite);
  await screen.findByText('Undo');
  for (const button of buttons) {
    await press(button);
  }
  await act(async () => testDevice.keyboard.press('enter'));
  const posts = () => server.received.filter(({url}) => String(url).endsWith('/posts')).map(({body}) => body);
  await waitFor(() => expect(posts()).toMatchObject([{message}]));
});

test.each([
  ['What is written for an empty draft arrives, too', '', 'Hello'],
  ['A draft that has been deleted meanwhile stays away', TEXT, undefined],
])('%s', async (_, message, stored) => {
  const {server, serverUrl, database} = await signedInServer();
  server.answerWith(200, '/rewrite', {body: {rewritten_text: 'Hello'}});
  await startRewriting({serverUrl, channelId: 'channel', rootId: ''}, {...REQUEST, message}, getIntlShape());
  expect((await getDraft(database, 'channel'))?.message).toBe(stored);
});

test('A rewriting can be stopped, and is given up after a while', async () => {
  const {server, begin} = await setUp();
  const release = server.stall('/rewrite');
  const stopped = await begin();
  await press('Stop');
  release();
  await stopped.end();
  await expectText(TEXT);

  stopClock();
  server.stall('/rewrite');
  const late = await begin();
  act(() => jest.advanceTimersByTime(30 * SECOND));
  await late.end();
  expect(testDevice.alerts.current()).toMatchObject({message: 'The AI request timed out. Please try again.'});
});
