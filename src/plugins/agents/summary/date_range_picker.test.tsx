import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';

import {DateRangePicker} from './date_range_picker';

test.each([
  // After a change of the clocks, the first day can have a later time than the last one.
  {name: 'one day', last: new Date(2026, 9, 28, 9), isTaken: true},
  {name: 'an end before the start', last: new Date(2026, 9, 27, 23), isTaken: false},
])('$name is taken as a range: $isTaken', async ({last, isTaken}) => {
  const onSubmit = jest.fn();
  renderInApp(<DateRangePicker onSubmit={onSubmit} onCancel={jest.fn()} />, await signedInServer());
  const first = new Date(2026, 9, 28, 10);
  for (const [field, date] of [
    ['date_from', first],
    ['date_to', last],
  ] as const) {
    fireEvent.press(screen.getByTestId(`agents.channel_summary.${field}`));
    fireEvent(screen.getByTestId('agents.channel_summary.calendar'), 'change', {type: 'set'}, date);
  }
  fireEvent.press(screen.getByText('Summarize'));
  expect(onSubmit.mock.calls).toEqual(isTaken ? [[first, last]] : []);
  expect(screen.queryAllByText('Select a valid date range')).toHaveLength(isTaken ? 0 : 1);
});
