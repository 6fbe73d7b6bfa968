import {testDevice} from '@/platform/testing';
import {notePressed, noteTyped} from '@/utils/hands';

import {showAlert} from '.';

const {alerts} = testDevice;

afterEach(() => {
  jest.useRealTimers();
  testDevice.reset();
});

test('alerts show one at a time, in order, also one that a button opens', () => {
  showAlert('first', undefined, [{text: 'Go', onPress: () => showAlert('third')}]);
  showAlert('second');
  const shown = ['Go', 'OK', 'OK'].map((button) => {
    const title = alerts.current()?.title;
    alerts.press(button);
    return title;
  });
  expect([...shown, alerts.current()]).toEqual(['first', 'second', 'third', undefined]);
});

test('an alert that is taken back makes way for the next one, or never shows', () => {
  const open = showAlert('first');
  const waiting = showAlert('second');
  showAlert('third');
  waiting.remove();
  open.remove();
  open.remove();
  expect(alerts.current()?.title).toBe('third');
});

test('neither a dismissal nor a button that throws holds up the next alert', () => {
  const onPress = () => {
    throw new Error('broken');
  };
  showAlert('first', undefined, undefined, {cancelable: true});
  showAlert('second', undefined, [{text: 'Break', onPress}]);
  showAlert('third');
  alerts.dismiss();
  alerts.press('Break');
  expect(alerts.current()?.title).toBe('third');
});

test('what is unasked waits for a pause, an answer for the end of a sentence, and why a page closes for neither', () => {
  jest.useFakeTimers();
  const showAll = () => [
    showAlert('unasked', undefined, undefined, {opens: 'unasked'}),
    showAlert('answer'),
    showAlert('why', undefined, undefined, {opens: 'atOnce'}),
  ];
  function expectShown(...titles: string[]) {
    for (const title of titles) {
      expect(alerts.current()?.title).toBe(title);
      alerts.press('OK');
    }
    expect(alerts.current()).toBeUndefined();
  }
  noteTyped();
  const [, answer] = showAll();
  expectShown('why');
  notePressed();
  showAll();
  expectShown('answer', 'why');
  answer.remove();
  jest.advanceTimersByTime(1500);
  notePressed();
  jest.advanceTimersByTime(1500);
  expectShown();
  jest.advanceTimersByTime(500);
  expectShown('unasked', 'unasked');
});
