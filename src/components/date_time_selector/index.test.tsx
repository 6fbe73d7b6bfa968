import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';

import {LocaleProvider} from '@/components/providers/locale_provider';
import {inZone} from '@/platform/time';
import {loadTranslation} from '@/utils/locale';

import {DateTimeSelector} from '.';

const ZONE = 'Asia/Ho_Chi_Minh';

async function drawSelector() {
  const changes: string[] = [];
  const unreadable: string[] = [];
  renderInApp(
    <DateTimeSelector
      timezone={ZONE}
      initialDate={inZone('2040-03-01T20:00:30Z', 'UTC')}
      allowManualTimeEntry
      showInitially='date'
      handleChange={(time) => changes.push(time.format('YYYY-MM-DD HH:mm:ss', 'en'))}
      handleUnreadable={(typed) => unreadable.push(typed)}
    />,
    await signedInServer(),
  );
  return {changes, unreadable, picker: await screen.findByTestId('custom_status_clear_after.date_time_picker')};
}

test.each([
  ['set', ['2040-03-05 03:00:00']],
  ['dismissed', []],
])('a picker that is %s closes', async (type, expected) => {
  const {changes, picker} = await drawSelector();
  fireEvent(picker, 'change', {type}, new Date('2040-03-04T20:00:00Z'));
  expect(changes).toEqual(expected);
  expect(picker).not.toBeOnTheScreen();
});

test('a typed time that is not understood is said, stays in the field and no longer counts, until it is corrected', async () => {
  const {changes, unreadable} = await drawSelector();
  fireEvent.press(screen.getByText('Select Time'));
  const field = screen.getByDisplayValue('3:00 AM');
  for (const typed of ['25:00', ' ']) {
    fireEvent.changeText(field, typed);
    fireEvent(field, 'blur');
    expect(screen.getByRole('alert')).toHaveTextContent(/^This is not understood as a time/);
    expect(field.props.value).toBe(typed);
  }
  expect([changes, unreadable]).toEqual([[], ['25:00', ' ']]);

  fireEvent.changeText(field, '2:30 pm');
  fireEvent(field, 'submitEditing');
  expect(screen.queryByRole('alert')).not.toBeOnTheScreen();
  expect(changes).toEqual(['2040-03-02 14:30:00']);
});

test('outside English a time is typed by the 24-hour clock', async () => {
  await loadTranslation('vi');
  const selector = <DateTimeSelector timezone={ZONE} allowManualTimeEntry handleChange={jest.fn()} />;
  renderInApp(<LocaleProvider locale='vi'>{selector}</LocaleProvider>, await signedInServer());
  fireEvent.press(screen.getByText('Chọn giờ'));
  expect(screen.getByText('Nhập giờ (ví dụ 14:30)')).toBeOnTheScreen();
  expect(screen.queryByDisplayValue(/[AP]M/)).not.toBeOnTheScreen();
});

test.each([
  {now: '2040-03-01T15:10', picked: '2040-03-02T09:14', expected: '2040-03-02 09:14'},
  {now: '2040-03-01T15:10', picked: '2040-03-01T09:00', expected: '2040-03-01 15:30'},
  {now: '2040-03-01T15:10', picked: '2040-03-01T15:20', expected: '2040-03-01 15:20'},
  {now: '2040-03-01T23:40', picked: '2040-03-01T09:00', expected: '2040-03-01 23:41'},
])('at $now a day picked as $picked gives $expected', async ({now, picked, expected}) => {
  jest.useFakeTimers({now: inZone(now, ZONE).epochMs, doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask']});
  const handleChange = jest.fn();
  renderInApp(
    <DateTimeSelector timezone={ZONE} showInitially='date' handleChange={handleChange} />,
    await signedInServer(),
  );
  const picker = await screen.findByTestId('custom_status_clear_after.date_time_picker');
  fireEvent(picker, 'change', {type: 'set'}, new Date(inZone(picked, ZONE).epochMs));
  expect(handleChange.mock.lastCall[0].format('YYYY-MM-DD HH:mm', 'en')).toBe(expected);
});
