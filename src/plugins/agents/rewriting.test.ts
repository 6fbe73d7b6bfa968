import {stopClock} from '@test/clock';
import {signedInServer} from '@test/signed_in_server';
import {renderHook} from '@testing-library/react-native';

import {SECOND} from '@/constants/durations';
import {getIntlShape} from '@/utils/intl';

import {useRewrite} from './rewriting';

const REQUEST = {message: 'helo', action: 'fix_spelling', customPrompt: '', agentId: 'agent'};

async function setUp() {
  const {server, serverUrl} = await signedInServer();
  const {result, unmount} = renderHook(useRewrite);
  // The page that asks may close meanwhile.
  unmount();
  const told: string[] = [];
  const {startRewrite, cancelRewrite} = result.current;
  const start = () =>
    startRewrite(
      serverUrl,
      REQUEST,
      (text) => told.push(text),
      (error) => told.push(getIntlShape().formatMessage(error)),
    );
  return {server, start, cancelRewrite, told};
}

test.each([
  [{rewritten_text: 'Hello'}, 'Hello'],
  [{rewritten_text: '"Hello\\nthere"'}, 'Hello\nthere'],
  [{rewritten_text: '"'}, '"'],
  ['Hello', 'Hello'],
  [{rewritten_text: ' '}, 'Received an invalid response from AI. Please try again.'],
  [{text: 'Hello'}, 'Received an invalid response from AI. Please try again.'],
])('The answer %j gives %j', async (body, text) => {
  const {server, start, told} = await setUp();
  server.answerWith(200, '/rewrite', {body});
  await start();
  expect(told).toEqual([text]);
});

test('One rewriting at a time, until it fails, takes too long or is cancelled', async () => {
  const {server, start, cancelRewrite, told} = await setUp();
  server.answerWith(500, '/rewrite', {times: 1});
  await Promise.all([start(), start()]);
  expect(told.splice(0)).toEqual(['An error occurred while rewriting your message. Please try again.']);

  stopClock();
  server.stall('/rewrite');
  const cancelled = start();
  cancelRewrite();
  const late = start();
  await jest.advanceTimersByTimeAsync(30 * SECOND);
  await Promise.all([cancelled, late]);
  expect(told).toEqual(['The AI request timed out. Please try again.']);
});
