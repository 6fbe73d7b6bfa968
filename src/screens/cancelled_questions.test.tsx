import {createRun, enableRuns} from '@chat_server/state/run';
import {answerAlert} from '@test/alerts';
import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {type SignedInServer, signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen} from '@testing-library/react-native';
import type {ReactElement} from 'react';

import {LeaveChannelLabel} from '@/components/channel_actions/leave_channel';
import {getChannelById} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import {fetchTactoraRun} from '@/plugins/tactoras/run_actions';
import {TaskSheet} from '@/plugins/tactoras/task/task_sheet';
import type {TaskWork} from '@/plugins/tactoras/task/use_task_work';
import {getIntlShape} from '@/utils/intl';

import {confirmLeaveTeam} from './home/team_sidebar/membership';
import {DeletePostOption} from './post_options/own_options';
import {ManageUserOptions} from './user_profile/manage_options';

type Question = [button: string, view: (signedIn: SignedInServer) => Promise<ReactElement | undefined>];

const QUESTIONS: Question[] = [
  [
    'Delete',
    async ({database}) => {
      const post = await getPostById(database, 'post');
      return post && <DeletePostOption post={post} />;
    },
  ],
  [
    'Leave channel',
    async ({database}) => {
      const channel = await getChannelById(database, 'channel');
      return channel && <LeaveChannelLabel channel={channel} testID='leave' />;
    },
  ],
  [
    'Remove from Channel',
    async () => (
      <ManageUserOptions
        channelId='channel'
        userId='other'
        isChannelAdmin={false}
        canChangeMemberRoles={false}
        canRemoveUser
      />
    ),
  ],
  [
    'Delete task',
    async ({server, serverUrl}) => {
      enableRuns(server.state);
      const place = {channel_id: 'channel', team_id: 'team', owner_user_id: 'user'};
      const run = createRun(server.state, {name: 'Release', ...place}, [{title: 'Before', items: [{title: 'A'}]}]);
      await fetchTactoraRun(serverUrl, run.id);
      const task = {taskId: run.checklists[0].items[0].id, runId: run.id, runName: run.name, channelId: 'channel'};
      return <TaskSheet {...task} isDisabled={false} work={{} as TaskWork} />;
    },
  ],
];

/** Waits until any request that the answer causes must have reached the server. */
async function settle({client}: SignedInServer) {
  for (let round = 0; round < 5; round++) {
    await client.getMe();
  }
}

const changesOn = ({server}: SignedInServer) => server.requests.filter((request) => !request.startsWith('GET'));

test.each(QUESTIONS)('"%s" does nothing after a Cancel', async (button, view) => {
  const signedIn = await signedInServer({posts: [aPost()]});
  renderInApp(<>{await view(signedIn)}</>, signedIn);
  fireEvent.press(await screen.findByText(button));
  await answerAlert('Cancel');
  await act(() => settle(signedIn));
  expect(changesOn(signedIn)).toEqual([]);
});

test('a team is not left after a Cancel', async () => {
  const signedIn = await signedInServer();
  await Promise.all([confirmLeaveTeam(getIntlShape(), signedIn.serverUrl, 'team', 'Team'), answerAlert('Cancel')]);
  expect(changesOn(signedIn)).toEqual([]);
});
