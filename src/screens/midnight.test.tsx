import {createRun, enableRuns} from '@chat_server/state/run';
import {stopClock} from '@test/clock';
import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, screen} from '@testing-library/react-native';
import type {ReactElement} from 'react';

import {HOUR, MINUTE} from '@/constants/durations';
import {TactoraRun} from '@/plugins/tactoras/screens/run';

import {AccountScreen} from './account';
import {PinnedMessages} from './channel_info/pinned_messages';
import {ThreadsList} from './global_threads/list';

const EVENING = new Date(2040, 0, 3, 23, 58, 10).getTime();
const MIDNIGHT = new Date(2040, 0, 4);

test.each<[name: string, evening: string, morning: string, view: (runId: string) => ReactElement]>([
  ['messages', 'Today', 'Yesterday', () => <PinnedMessages channelId='channel' />],
  ['threads', '2 min. ago', '5 min. ago', () => <ThreadsList teamId='team' initialTab='all' />],
  ['a checklist', '1 task overdue', '2 tasks overdue', (runId) => <TactoraRun tactoraRunId={runId} />],
  ['the own status', 'Lunch', 'Set a custom status', () => <AccountScreen />],
])('a page of %s that is left open over midnight shows what it would show if opened then', async (...row) => {
  const [, evening, morning, draw] = row;
  stopClock();
  jest.setSystemTime(EVENING);
  let runId = '';
  const app = await signedInServer({
    config: {CollapsedThreads: 'always_on', EnableCustomUserStatuses: 'true'},
    posts: [
      aPost({is_pinned: true, create_at: EVENING - 2 * MINUTE}),
      aPost({id: 'reply', root_id: 'post', create_at: EVENING - 2 * MINUTE}),
    ],
    prepare: ({state}) => {
      enableRuns(state);
      const place = {channel_id: 'channel', team_id: 'team', owner_user_id: 'other', participant_ids: ['user']};
      const items = [EVENING - HOUR, MIDNIGHT.getTime()].map((due_date) => ({title: 'Call', due_date}));
      runId = createRun(state, {name: 'Release', ...place}, [{title: 'Now', items}]).id;
      const status = {emoji: 'coffee', text: 'Lunch', duration: 'today', expires_at: MIDNIGHT.toISOString()};
      Object.assign(state.users.get('user') ?? {}, {props: {customStatus: JSON.stringify(status)}});
    },
  });
  renderInApp(draw(runId), app);
  expect(await screen.findByText(evening)).toBeOnTheScreen();
  act(() => jest.advanceTimersByTime(3 * MINUTE));
  expect(screen.getByText(morning)).toBeOnTheScreen();

  screen.unmount();
  renderInApp(draw(runId), app);
  expect(await screen.findByText(morning)).toBeOnTheScreen();
});
