import {act, renderHook} from '@testing-library/react-native';

import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {connectRouter} from '@/managers/navigation/root';
import {BottomSheetStore} from '@/managers/navigation/sheet';
import {events} from '@/platform/events';
import {testDevice} from '@/platform/testing';

import {useClosing} from './use_closing';

const {router, backButton} = testDevice;
const SHEET = Screens.GENERIC_BOTTOM_SHEET;
const aMoment = () => act(() => jest.advanceTimersByTimeAsync(1000));

beforeAll(() => connectRouter(router.port));

function openSheet(...above: string[]) {
  jest.useFakeTimers();
  testDevice.reset();
  router.setStack('channel', SHEET);
  BottomSheetStore.set({renderContent: () => null});
  const slideDown = jest.fn();
  const sheet = renderHook(() => useClosing(SHEET, slideDown)).result;
  act(() => router.setStack('channel', SHEET, ...above));
  return {slideDown, sheet};
}

test('a sheet that is closed in every way at a time goes back once, after its slide', async () => {
  const {sheet, slideDown} = openSheet();
  act(() => events.emit(Events.CLOSE_BOTTOM_SHEET));
  await act(async () => backButton.press());
  expect(slideDown).toHaveBeenCalledTimes(2);
  expect(router.moves()).toEqual([]);

  act(sheet.current.onClosed);
  act(sheet.current.onClosed);
  await aMoment();
  expect(router.moves()).toEqual([{kind: 'back'}]);
  expect(BottomSheetStore.get()).toBeUndefined();
});

test('a sheet that never reports the end of its slide goes all the same', async () => {
  openSheet();
  act(() => events.emit(Events.CLOSE_BOTTOM_SHEET));
  await aMoment();
  expect(router.moves()).toEqual([{kind: 'back'}]);
});

test('a sheet beneath another page stays when the sheets of that page close', async () => {
  const {slideDown} = openSheet(Screens.PERMALINK, Screens.POST_OPTIONS);
  act(() => events.emit(Events.CLOSE_BOTTOM_SHEET));
  await aMoment();
  act(() => router.setStack('channel', SHEET));
  expect([slideDown.mock.calls, router.moves()]).toEqual([[], []]);
});

test('a covered sheet leaves the back key and the screen above it alone', async () => {
  const {slideDown} = openSheet('emoji_picker');
  await act(async () => backButton.press());
  expect(slideDown).not.toHaveBeenCalled();

  act(() => events.emit(Events.CLOSE_BOTTOM_SHEET));
  await aMoment();
  expect(router.moves()).toEqual([]);
  act(() => router.setStack('channel', SHEET));
  expect(router.moves()).toEqual([{kind: 'back'}]);
});
