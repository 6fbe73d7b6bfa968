import {stopClock} from '@test/clock';
import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, screen} from '@testing-library/react-native';
import {Text} from 'react-native';

import {MINUTE} from '@/constants/durations';
import type {PostModel} from '@/database/models/post';
import {noteServerTime} from '@/utils/server_time';

import {usePostRows} from './use_post_rows';

const shown = (isShown: boolean) => expect(screen.queryAllByText('post')).toHaveLength(Number(isShown));

function Rows({posts}: {posts: readonly PostModel[]}) {
  return usePostRows(posts).map(({type}) => <Text key={type}>{type}</Text>);
}

test('a burn-on-read post shows until its end by the server, once the clock here is known to be ahead', async () => {
  const now = Date.now() - 15 * MINUTE;
  const post = aPost({type: 'burn_on_read', props: {expire_at: now + 5 * MINUTE}});
  const app = await signedInServer({posts: [post]});
  const posts = await app.database.table('Post').fetch();
  stopClock();
  renderInApp(<Rows posts={posts} />, app);
  shown(false);
  const asked = {startTime: Date.now(), endTime: Date.now()};
  act(() => noteServerTime(app.serverUrl, new Date(now).toUTCString(), asked));
  shown(true);
  act(() => jest.advanceTimersByTime(6 * MINUTE));
  shown(false);
});
