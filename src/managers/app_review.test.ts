import {signedInServer} from '@test/signed_in_server';

import {storeGlobal} from '@/actions/local/global';
import {GLOBAL_IDENTIFIERS} from '@/constants/database';
import {DAY} from '@/constants/durations';
import {Launch, type LaunchType} from '@/constants/launch';
import {getFirstLaunch} from '@/database/queries/global';
import {testDevice} from '@/platform/testing';

import {ReviewPromptStore, tryRunAppReview} from './app_review';

const {DONT_ASK_FOR_REVIEW, FIRST_LAUNCH, LAST_ASK_FOR_REVIEW} = GLOBAL_IDENTIFIERS;
const HIDDEN = {visible: false, hasAskedBefore: false};

type Case = {
  name: string;
  daysAgo: Record<string, number>;
  launch?: LaunchType;
  version?: string;
  prompt: typeof HIDDEN;
};

beforeEach(() => {
  ReviewPromptStore.set(HIDDEN);
  testDevice.review.setAvailable(true);
});

test('the first start is only noted', async () => {
  await signedInServer();
  await tryRunAppReview(Launch.Normal, true);
  expect(await getFirstLaunch()).toBeGreaterThan(0);
  expect(ReviewPromptStore.get()).toEqual(HIDDEN);
});

test.each<Case>([
  {name: 'waits two weeks', daysAgo: {[FIRST_LAUNCH]: 13}, prompt: HIDDEN},
  {name: 'comes after two weeks', daysAgo: {[FIRST_LAUNCH]: 15}, prompt: {visible: true, hasAskedBefore: false}},
  {name: 'waits 90 days after an answer', daysAgo: {[FIRST_LAUNCH]: 200, [LAST_ASK_FOR_REVIEW]: 89}, prompt: HIDDEN},
  {name: 'then comes again', daysAgo: {[LAST_ASK_FOR_REVIEW]: 91}, prompt: {visible: true, hasAskedBefore: true}},
  {name: 'respects a refusal', daysAgo: {[FIRST_LAUNCH]: 15, [DONT_ASK_FOR_REVIEW]: 1}, prompt: HIDDEN},
  {name: 'does not get in the way of a link', daysAgo: {[FIRST_LAUNCH]: 15}, launch: Launch.DeepLink, prompt: HIDDEN},
  {name: 'stays away from an old server', daysAgo: {[FIRST_LAUNCH]: 15}, version: '11.6.9', prompt: HIDDEN},
])('the invitation to rate $name', async ({daysAgo, launch = Launch.Normal, version = '11.7.0', prompt}) => {
  await signedInServer({config: {Version: version}});
  for (const [key, days] of Object.entries(daysAgo)) {
    await storeGlobal(key, Date.now() - days * DAY);
  }
  await tryRunAppReview(launch, true);
  expect(ReviewPromptStore.get()).toEqual(prompt);
});
