import {dismissSnackBar, SnackBarStore} from '@/managers/snack_bar';
import {files} from '@/platform/files';
import {testDevice} from '@/platform/testing';
import type {FileInfo} from '@/types/file';
import {getErrorMessage} from '@/utils/errors';
import {getPickedFilesFolder} from '@/utils/file/cache';
import {getIntlShape} from '@/utils/intl';

import {FilePickerUtil} from './file_picker';

afterEach(() => testDevice.reset());

function aPicker() {
  const attached: FileInfo[] = [];
  return {attached, picker: new FilePickerUtil(getIntlShape('en'), 'server', (picked) => attached.push(...picked))};
}

test('picked files of one name stay apart, and no name chooses the folder', async () => {
  const {picker, attached} = aPicker();
  testDevice.pickers.pickNext([
    {fileName: 'report.pdf', content: 'one'},
    {fileName: '../../report.pdf', content: 'two'},
  ]);
  await picker.attachFileFromFiles({multiple: true});
  const paths = attached.map(({localPath = ''}) => localPath);
  expect(attached.map(({name}) => name)).toEqual(['report.pdf', 'report.pdf']);
  expect(await Promise.all(paths.map((path) => files.readText(path)))).toEqual(['one', 'two']);
  expect(files.list('/picked')).toEqual([]);
  expect(paths.filter((path) => path.startsWith(getPickedFilesFolder('server')))).toEqual(paths);
});

test('of several picked files those that can be read are attached, and a bar tells of the other', async () => {
  dismissSnackBar();
  const {picker, attached} = aPicker();
  testDevice.pickers.pickNext([{fileName: 'cloud.pdf'}, {fileName: 'report.pdf', content: 'one'}]);
  await picker.attachFileFromFiles({multiple: true});
  expect(attached.map(({name}) => name)).toEqual(['report.pdf']);
  expect(SnackBarStore.get()?.barType).toBe('FILE_UNREADABLE');
});

test('on a full device the bar says why nothing is attached', async () => {
  dismissSnackBar();
  const {picker, attached} = aPicker();
  testDevice.pickers.pickNext([{fileName: 'report.pdf', content: 'one'}]);
  testDevice.files.fill();
  await picker.attachFileFromFiles();
  expect(attached).toEqual([]);
  expect(getErrorMessage(SnackBarStore.get()?.error, getIntlShape('en'))).toMatch(/no storage left/);
});

test.each([
  {outcome: 'fails', pick: new Error('The browser has refused'), bar: 'ACTION_FAILED'},
  {outcome: 'is cancelled', pick: [], bar: undefined},
])('a picker that $outcome shows the bar $bar', async ({pick, bar}) => {
  dismissSnackBar();
  testDevice.pickers.pickNext(pick);
  await aPicker().picker.attachFileFromFiles();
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
    await aPicker().picker[way]();
    expect(testDevice.pickers.opened).toHaveLength(opens ? 1 : 0);
    expect(Boolean(testDevice.alerts.current())).toBe(!opens);
  },
);
