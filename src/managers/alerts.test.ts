import {createIntl} from 'react-intl';

import {testDevice} from '@/platform/testing';
import {noteTyped} from '@/utils/hands';
import {delay} from '@/utils/promises';

import {alertErrorWithFallback, askUser, offeringRetry} from './alerts';

test('askUser resolves to the pressed button', async () => {
  const answer = askUser('Leave', 'Sure?', [
    {text: 'No', leaves: false},
    {text: 'Yes', leaves: true},
  ]);
  testDevice.alerts.press('Yes');
  expect((await answer).leaves).toBe(true);
});

test('a late failure is not told in the middle of a sentence, whose end would answer the alert', async () => {
  // A plugin that is being updated.
  const refusal = {message: 'Not found', url: '/plugins/tactoras', status_code: 404};
  const results = [{error: refusal}, {id: 'saved'}];
  noteTyped();
  const saving = offeringRetry(createIntl({locale: 'en'}), 'Unsaved', async () => results.shift());
  await delay(1000);
  expect(testDevice.alerts.current()).toBeUndefined();
  await delay(1500);
  testDevice.alerts.press('Try Again');
  expect(await saving).toEqual({id: 'saved'});
});

test.each([
  {name: "the server's words", error: {message: 'Archived', url: '/a', status_code: 400}, text: 'Archived'},
  {name: 'the fallback without an error', error: undefined, text: 'Could not join Town'},
  {name: 'the fallback for an empty text', error: new Error(''), text: 'Could not join Town'},
  {
    name: "the fallback for the system's words",
    error: new Error('Network request failed'),
    text: 'Could not join Town',
  },
  {
    name: 'the fallback without a connection',
    error: {message: 'x', url: '/a', details: {}},
    text: 'Could not join Town',
  },
])('alertErrorWithFallback shows $name', ({error, text}) => {
  const intl = createIntl({locale: 'en', messages: {failed: 'Could not join {name}'}});
  alertErrorWithFallback(intl, error, {id: 'failed'}, {name: 'Town'});
  expect(testDevice.alerts.current()?.message).toBe(text);
  testDevice.alerts.press('OK');
});
