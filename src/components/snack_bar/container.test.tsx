import {renderInApp} from '@test/render';
import {act, fireEvent, screen} from '@testing-library/react-native';

import {ClientError} from '@/client/rest/error';
import {BaseOption} from '@/components/menu/base_option';
import {Navigation} from '@/constants/navigation';
import {connectRouter} from '@/managers/navigation/root';
import {
  showAddChannelMembersSnackbar,
  showFavoriteChannelSnackbar,
  showMuteChannelSnackbar,
  showRemoveChannelUserSnackbar,
  showSnackBar,
} from '@/managers/snack_bar';
import {events} from '@/platform/events';
import {testDevice} from '@/platform/testing';

import {RequestedSnackBar} from './container';

const after = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const bar = () => screen.queryByTestId('toast');

beforeAll(() => connectRouter(testDevice.router.port));

beforeEach(() => {
  jest.useFakeTimers();
  testDevice.router.setStack('channel');
  renderInApp(<RequestedSnackBar />);
});

test.each([
  ['3 members added', () => showAddChannelMembersSnackbar(3)],
  ['1 member was removed from the channel', showRemoveChannelUserSnackbar],
  ['Error', () => showSnackBar({barType: 'RESCHEDULED_POST', onAction: jest.fn()})],
  ['Too late', () => showSnackBar({barType: 'RESCHEDULED_POST', customMessage: 'Too late'})],
])('says "%s", without a button', (text, show) => {
  act(show);
  expect(bar()).toHaveTextContent(text, {exact: false});
  expect(screen.queryByRole('button')).toBeNull();
});

test.each([
  [new ClientError('', {url: '/posts', message: 'Not allowed.', status_code: 403}), /Not allowed/],
  ['channel not found', /Unable to perform action/],
])('an option whose action fails says so, in words meant for users: %s', async (error, text) => {
  const message = {id: 'mobile.post_info.pin', defaultMessage: 'Pin to Channel'};
  renderInApp(
    <>
      <BaseOption message={message} iconName='pin-outline' keepsSheet onPress={async () => ({error})} testID='pin' />
      <RequestedSnackBar />
    </>,
  );
  await act(async () => fireEvent.press(screen.getByText('Pin to Channel')));
  expect(bar()).toHaveTextContent(text);
});

test.each([
  {ms: 1000, name: 'while another server opens shows there', isShown: true},
  {ms: 60_000, name: 'from before signing out does not wait for the next sign-in', isShown: false},
])('a notice $name', ({ms, isShown}) => {
  screen.unmount();
  showRemoveChannelUserSnackbar();
  jest.advanceTimersByTime(ms);
  renderInApp(<RequestedSnackBar />);
  expect(bar() !== null).toBe(isShown);
});

test('a second request takes the place of the first, and shows for its full time', () => {
  const undo = jest.fn();
  act(() => showMuteChannelSnackbar(true, undo));
  after(2000);
  act(() => showFavoriteChannelSnackbar(true, undo));
  after(2900);
  expect(bar()).toHaveTextContent(/was favorited/);
  after(400);
  expect(bar()).toBeNull();
  expect(undo).not.toHaveBeenCalled();
});

test('waits while the focus is on its button', () => {
  act(() => showMuteChannelSnackbar(true, jest.fn()));
  fireEvent(screen.getByRole('button'), 'focus');
  after(10_000);
  expect(bar()).not.toBeNull();
  fireEvent(screen.getByRole('button'), 'blur');
  after(3300);
  expect(bar()).toBeNull();
});

test('runs the action that was pressed, not that of a request which came while it faded', () => {
  const undone: string[] = [];
  act(() => showMuteChannelSnackbar(true, () => undone.push('mute')));
  fireEvent.press(screen.getByText('Undo'));
  // A double click must not do again what it has undone.
  fireEvent.press(screen.getByText('Undo'));
  act(() => showFavoriteChannelSnackbar(true, () => undone.push('favourite')));
  after(2900);
  expect(bar()).toHaveTextContent(/was favorited/);
  after(5000);
  expect(undone).toEqual(['mute']);
});

test.each([
  ['another screen', () => testDevice.router.setStack('channel', 'thread')],
  ['a pressed tab', () => events.emit(Navigation.TAB_PRESSED)],
])('%s takes the bar away', (_name, leave) => {
  act(() => showMuteChannelSnackbar(true, jest.fn()));
  act(leave);
  expect(bar()).toBeNull();
});

test('another server takes the bar away, and does not show it again', () => {
  act(() => showMuteChannelSnackbar(true, jest.fn()));
  screen.unmount();
  renderInApp(<RequestedSnackBar />);
  expect(bar()).toBeNull();
});

test('what fails while the screen still changes is said on the next one', () => {
  act(() => testDevice.router.setStack('channel', 'thread'));
  act(() => {
    testDevice.router.setStack('channel');
    showRemoveChannelUserSnackbar();
  });
  expect(bar()).not.toBeNull();
});

test('what a sheet says as it closes stays for the page beneath', () => {
  act(() => testDevice.router.setStack('channel', 'scheduled_post_options'));
  act(showRemoveChannelUserSnackbar);
  act(() => testDevice.router.setStack('channel'));
  expect(bar()).not.toBeNull();
});
