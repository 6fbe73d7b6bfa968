import {emptyServerDatabase, storeConfig} from '@test/server_database';
import {emissionsOf} from '@test/streams';
import {firstValueFrom} from 'rxjs';

import {processIsCRTEnabled} from './collapsed_threads';
import {getConfigBooleanValue, observeAllowedThemesKeys, observeConfigIntValue, observeConfigValue} from './config';
import {getChannelBookmarksEnabled} from './features';

async function withConfig(config: Record<string, string>) {
  const database = await emptyServerDatabase();
  await storeConfig(database, config);
  return database;
}

test.each([
  ['true', false, true],
  ['false', true, false],
  ['TRUE', true, false],
  ['', true, true],
])('the flag %p with the fallback %p reads as %p', async (Flag, fallback, expected) => {
  expect(await getConfigBooleanValue(await withConfig({Flag}), 'Flag', fallback)).toBe(expected);
});

test.each([
  ['12px', 12],
  ['-1', -1],
  ['0', 7],
  ['many', 7],
])('the number %p with the fallback 7 reads as %p', async (Limit, expected) => {
  expect(await firstValueFrom(observeConfigIntValue(await withConfig({Limit}), 'Limit', 7))).toBe(expected);
});

test('an observed setting follows its row as it comes, changes and goes', async () => {
  const database = await emptyServerDatabase();
  const names = await emissionsOf(observeConfigValue(database, 'SiteName'));
  const [row] = await storeConfig(database, {SiteName: 'One', Other: 'x'});
  await row.update((setting) => (setting.value = 'Two'));
  await row.destroyPermanently();
  expect(names).toEqual([undefined, 'One', 'Two', undefined]);
});

test.each([
  ['onyx,denim', ['denim', 'onyx']],
  ['onyx, denim', ['onyx']],
  ['pink', []],
  [',,', ['vesk', 'veskDark', 'denim', 'sapphire', 'quartz', 'indigo', 'onyx']],
])('AllowedThemes %p allows %p', async (AllowedThemes, expected) => {
  expect(await firstValueFrom(observeAllowedThemesKeys(await withConfig({AllowedThemes})))).toEqual(expected);
});

test.each([
  ['11.10.0', 'false', true],
  ['11.9.5', 'true', true],
  ['11.9.5', '', false],
])('bookmarks on version %s with the flag %p: %p', async (Version, FeatureFlagChannelBookmarks, expected) => {
  expect(await getChannelBookmarksEnabled(await withConfig({Version, FeatureFlagChannelBookmarks}))).toBe(expected);
});

test.each([
  {mode: 'default_on', choice: '', version: '7.6.0', expected: true},
  {mode: 'default_on', choice: 'off', version: '7.6.0', expected: false},
  {mode: 'always_on', choice: 'off', version: '7.6.0', expected: true},
  {mode: 'disabled', choice: 'on', version: '7.6.0', expected: false},
  {mode: undefined, choice: 'on', version: '7.6.0', expected: true},
  {mode: 'always_on', choice: 'on', version: '7.5.0', expected: false},
  {mode: 'always_on', choice: 'on', version: '7.5.0', flag: 'true', expected: true},
])('threads collapse with $mode, the choice "$choice", $version, flag $flag: $expected', (row) => {
  const preferences = [{category: 'display_settings', name: 'collapsed_reply_threads', value: row.choice}];
  expect(processIsCRTEnabled(preferences, row.mode, row.flag, row.version)).toBe(row.expected);
});
