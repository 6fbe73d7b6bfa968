import {Tutorial} from '@/constants/tutorial';
import {DatabaseManager} from '@/database/manager';
import {getAppDatabaseAndOperator} from '@/database/manager/open_databases';
import * as read from '@/database/queries/global';

import * as write from './global';

const SERVER = 'https://one.example';

beforeEach(async () => {
  await DatabaseManager.initAppDatabase();
  await DatabaseManager.createServerDatabase({config: {dbName: SERVER, serverUrl: SERVER, identifier: 'one'}});
});
afterEach(() => DatabaseManager.factoryReset());

test.each<[string, () => Promise<unknown>, () => Promise<unknown>, unknown, unknown]>([
  ['the device token', () => write.storeDeviceToken('android_rn-v2:1'), read.getDeviceToken, '', 'android_rn-v2:1'],
  ['the call token', () => write.storeVoIPDeviceToken('token'), read.getVoIPDeviceToken, '', 'token'],
  ['onboarding', write.storeOnboardingViewedValue, read.getOnboardingViewed, false, true],
  ['the wish for no review', write.storeDontAskForReview, read.getDontAskForReview, false, true],
  ['the first launch', write.storeFirstLaunch, async () => (await read.getFirstLaunch()) > 0, false, true],
  ['the last ask', write.storeLastAskForReview, async () => (await read.getLastAskedForReview()) > 0, false, true],
  [
    'the last team',
    () => write.storeLastViewedTeamIdAndServer('t'),
    read.getLastViewedTeamIdAndServer,
    undefined,
    {server_url: SERVER, team_id: 't'},
  ],
  [
    'the last channel',
    () => write.storeLastViewedChannelIdAndServer('c'),
    read.getLastViewedChannelIdAndServer,
    undefined,
    {server_url: SERVER, channel_id: 'c'},
  ],
  [
    'the last thread',
    () => write.storeLastViewedThreadIdAndServer('p'),
    read.getLastViewedThreadIdAndServer,
    undefined,
    {server_url: SERVER, thread_id: 'p'},
  ],
])('%s has its default until it is stored', async (_, store, get, before, after) => {
  expect(await get()).toEqual(before);
  await store();
  expect(await get()).toEqual(after);
});

test('a channel that is left at once is not remembered', async () => {
  await Promise.all([write.storeLastViewedChannelIdAndServer('c'), write.removeLastViewedChannelIdAndServer()]);
  expect(await read.getLastViewedChannelIdAndServer()).toBeUndefined();
});

test('a hint is observed apart from the others', async () => {
  const heard: boolean[] = [];
  read.observeTutorialWatched(Tutorial.DRAFTS).subscribe((seen) => heard.push(seen));
  await write.storeGlobal(Tutorial.SCHEDULED_POST, true);
  await write.storeGlobal(Tutorial.DRAFTS, true);
  expect(heard).toEqual([false, true]);
});

test('a signing key goes with its row', async () => {
  await write.storePushSigningKey(SERVER, 'key');
  await write.storePushSigningKey('https://other.example', 'key');
  await write.removePushSigningKey(SERVER);
  const {database} = getAppDatabaseAndOperator();
  expect(await database.table('Global').fetchIds()).toEqual(['PUSH_SIGNING_KEYhttps://other.example']);
});

test('without an app database, storing answers with the error', async () => {
  await DatabaseManager.factoryReset();
  expect(await write.storeFirstLaunch()).toEqual({error: new Error('App database not found')});
  expect(await write.removePushSigningKey(SERVER)).toEqual({});
});
