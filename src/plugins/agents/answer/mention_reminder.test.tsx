/*
 * Renders the reminder against a test server, presses the link if there is one, and compares the
 * loop-in requests which that server received.
 */
import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen} from '@testing-library/react-native';

import {AGENTS_PLUGIN_ID} from '@/constants/plugins';
import {getPostById} from '@/database/queries/post';
import {delay} from '@/utils/promises';

import {AgentMentionReminderPost} from './mention_reminder';

test.each([
  {place: 'the same channel', target: 'near', requests: [`POST /plugins/${AGENTS_PLUGIN_ID}/post/near/loop_in_agent`]},
  {place: 'another channel', target: 'far', requests: []},
])('a reminder about a message of $place sends $requests when it is pressed', async ({target, requests}) => {
  const props = {bot_username: 'ai-bot', target_post_id: target};
  // Only `far` names a channel. `near` and `reminder` both keep the fixture's default, which puts
  // them in the same one.
  const app = await signedInServer({
    posts: [aPost({id: 'near'}), aPost({id: 'far', channel_id: 'town-square'}), aPost({id: 'reminder', props})],
  });
  const reminder = await getPostById(app.database, 'reminder');
  renderInApp(<>{reminder && <AgentMentionReminderPost post={reminder} />}</>, app);
  await act(() => delay(50));
  // For `far` no link is drawn, so the list is empty and nothing is pressed; a query that throws
  // would fail here.
  screen.queryAllByText(/loop in @ai-bot/).forEach((link) => fireEvent.press(link));
  await act(() => delay(50));
  expect(app.server.requests.filter((each) => each.includes('loop_in'))).toEqual(requests);
});
