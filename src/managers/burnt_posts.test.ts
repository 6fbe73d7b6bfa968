import {stopClock} from '@test/clock';
import {eventually} from '@test/eventually';
import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {DAY, MINUTE} from '@/constants/durations';
import {noteServerTime} from '@/utils/server_time';

import {watchBurntPosts} from './burnt_posts';

test.each([
  {clock: 'is right', error: 0},
  {clock: 'is ahead', error: 15 * MINUTE},
  {clock: 'is behind', error: -15 * MINUTE},
])(
  'burn-on-read posts go within a minute of their end, although no list shows them: a clock that $clock',
  async ({error}) => {
    const now = Date.now() - error;
    const type = 'burn_on_read';
    const {serverUrl, database} = await signedInServer({
      posts: [
        aPost({id: 'for all', type, props: {expire_at: now - 1}}),
        aPost({id: 'for me', type, props: {expire_at: now + DAY}, metadata: {expire_at: now + 2 * MINUTE}}),
        aPost({id: 'later', type, props: {expire_at: now + DAY}}),
      ],
    });
    const left = () => database.table('Post').fetchIds();
    stopClock();
    noteServerTime(serverUrl, new Date(now).toUTCString(), {startTime: Date.now(), endTime: Date.now()});
    watchBurntPosts();
    jest.advanceTimersByTime(MINUTE);
    await eventually(async () => expect((await left()).sort()).toEqual(['for me', 'later']));
    jest.advanceTimersByTime(2 * MINUTE);
    await eventually(async () => expect(await left()).toEqual(['later']));
  },
);
