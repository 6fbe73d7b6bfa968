import {dismissSnackBar, SnackBarStore} from '@/managers/snack_bar';
import {testDevice} from '@/platform/testing';
import {emptyFunction} from '@/utils/functions';
import {getIntlShape} from '@/utils/intl';

import {FilePickerUtil} from './file_picker';

afterEach(() => testDevice.reset());

const aPicker = () => new FilePickerUtil(getIntlShape('en'), emptyFunction);

test.each([
  {outcome: 'fails', pick: new Error('The browser has refused'), bar: 'ACTION_FAILED'},
  {outcome: 'is cancelled', pick: [], bar: undefined},
])('a picker that $outcome shows the bar $bar', async ({pick, bar}) => {
  dismissSnackBar();
  testDevice.pickers.pickNext(pick);
  await aPicker().attachFileFromFiles();
  expect(SnackBarStore.get()?.barType).toBe(bar);
});

test.each([
  {way: 'attachFileFromCamera', apiLevel: 34, blocked: 'camera', opens: false},
  {way: 'attachFileFromCamera', apiLevel: 29, blocked: 'writeStorage', opens: false},
  {way: 'attachFileFromCamera', apiLevel: 30, blocked: 'writeStorage', opens: true},
  {way: 'attachFileFromPhotoGallery', apiLevel: 29, blocked: 'writeStorage', opens: true},
  {way: 'attachFileFromFiles', apiLevel: 29, blocked: 'writeStorage', opens: true},
] as const)(
  '$way on API level $apiLevel with $blocked blocked opens: $opens',
  async ({way, apiLevel, blocked, opens}) => {
    testDevice.facts.setApiLevel(apiLevel);
    testDevice.permissions.set(blocked, 'blocked');
    await aPicker()[way]();
    expect(testDevice.pickers.opened).toHaveLength(opens ? 1 : 0);
    expect(Boolean(testDevice.alerts.current())).toBe(!opens);
  },
);
