import {headerButton} from '@test/header_button';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen, waitFor} from '@testing-library/react-native';

import {HOUR} from '@/constants/durations';

import {SelectDate} from './select_date';

test('a task can be due later or never, but not at a time that has passed', async () => {
  renderInApp(<SelectDate subtitle='' selectedDate={Date.now() - HOUR} />, await signedInServer());
  async function choose(time: number) {
    fireEvent.press(screen.getByText('Select Time'));
    fireEvent(await screen.findByTestId(/date_time_picker$/), 'change', {type: 'set'}, new Date(time));
  }
  await choose(Date.now() - 2 * HOUR);
  expect(await screen.findByText(/^This time has passed/)).toBeVisible();
  expect(headerButton().disabled).toBe(true);
  await choose(Date.now() + HOUR);
  await waitFor(() => expect(headerButton().disabled).toBe(false));
  await choose(Date.now() - 2 * HOUR);
  fireEvent.press(screen.getByText('Clear'));
  await waitFor(() => expect(headerButton().disabled).toBe(false));
  expect(screen.queryByText(/^This time has passed/)).toBeNull();
});
