import {testDevice} from '@/platform/testing';

import {showAlert} from '.';

const {alerts} = testDevice;

afterEach(testDevice.reset);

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
