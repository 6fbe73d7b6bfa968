import {stopClock} from '@test/clock';
import {eventually} from '@test/eventually';
import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {DAY, MINUTE} from '@/constants/durations';

import {watchBurntPosts} from './burnt_posts';

test('burn-on-read posts go within a minute of their end, although no list shows them', async () => {
  const now = Date.now();
  const type = 'burn_on_read';
  const {database} = await signedInServer({
    posts: [
      aPost({id: 'for all', type, props: {expire_at: now - 1}}),
      aPost({id: 'for me', type, props: {expire_at: now + DAY}, metadata: {expire_at: now + MINUTE}}),
      aPost({id: 'later', type, props: {expire_at: now + DAY}}),
    ],
  });
  const left = () => database.table('Post').fetchIds();
  stopClock();
  watchBurntPosts();
  await eventually(async () => expect((await left()).sort()).toEqual(['for me', 'later']));
  jest.advanceTimersByTime(2 * MINUTE);
  await eventually(async () => expect(await left()).toEqual(['later']));
});
