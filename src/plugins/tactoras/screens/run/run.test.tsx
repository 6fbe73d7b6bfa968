import type {ChatServer} from '@chat_server/server';
import {createRun, enableRuns, finishRun, type Run} from '@chat_server/state/run';
import {answerAlert} from '@test/alerts';
import {connectedServer} from '@test/connected_server';
import {renderInApp} from '@test/render';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {MINUTE} from '@/constants/durations';
import {SnackBarStore} from '@/managers/snack_bar';
import {testDevice} from '@/platform/testing';
import {noteServerTime} from '@/utils/server_time';

import {TactoraRun} from '.';
import {handleTactoraReconnect} from '../../reconnect';

/** Alice opens a run that bob owns and that her device has not stored. */
async function openRun(fields: Partial<Run> = {}, spoil?: (server: ChatServer) => void) {
  let run!: Run;
  const situation = await connectedServer({
    prepare: ({state}) => {
      enableRuns(state);
      const place = {channel_id: 'channel', team_id: 'team', owner_user_id: 'other', participant_ids: ['user']};
      run = createRun(state, {name: 'Release', ...place, ...fields}, [
        {
          title: 'Before',
          items: [
            {title: 'A', assignee_id: 'other'},
            {title: 'B', due_date: 5},
            {title: 'C', condition_action: 'hidden'},
          ],
        },
        {title: 'After', items: []},
      ]);
    },
  });
  await handleTactoraReconnect(situation.serverUrl);
  spoil?.(situation.server);
  renderInApp(<TactoraRun tactoraRunId={run.id} />, situation);
  return {...situation, run};
}

test('a run that is not stored is fetched, and a colleague finishes it while it shows', async () => {
  const {server, run} = await openRun();
  expect(await screen.findByText('1 task overdue')).toBeTruthy();
  expect(screen.getByText('0 / 2 done')).toBeTruthy();
  expect(screen.getByText('Property Fields')).toBeTruthy();
  expect(await screen.findByTestId('checklist_item.assignee_chip')).toBeTruthy();
  finishRun(server.state, run);
  expect(await screen.findByText('Finished')).toBeTruthy();
  expect(screen.queryByTestId('tactora_run.finish.button')).toBeNull();
});

test('whoever takes no part in a run cannot finish it', async () => {
  await openRun({participant_ids: ['other']});
  expect(await screen.findByText('Release')).toBeTruthy();
  expect(screen.queryByTestId('tactora_run.finish.button')).toBeNull();
  expect(screen.queryByTestId('tactora_run.add_task.button')).toBeNull();
});

test('a refusal is told, and the screen then shows what the server has', async () => {
  const {server, run} = await openRun();
  const button = await screen.findByTestId('tactora_run.finish.button');
  // The app gets no event about this change, as if that had been lost.
  run.name = 'Release 2';
  run.update_at++;
  server.answerWith(403, 'PUT');
  fireEvent.press(button);
  await answerAlert('Finish');
  await waitFor(() => expect(SnackBarStore.get()).toBeTruthy());
  expect(await screen.findByText('Release 2')).toBeTruthy();
});

test('without a network it says how old it is, also by a clock that is ahead', async () => {
  const {server, serverUrl} = await openRun();
  await screen.findByText('Release');
  const asked = {startTime: Date.now(), endTime: Date.now()};
  act(() => noteServerTime(serverUrl, new Date(Date.now() - 10 * MINUTE).toUTCString(), asked));
  testDevice.network.set({isConnected: false});
  await server.stop();
  expect(await screen.findByText('Now')).toBeOnTheScreen();
});

test('a run out of reach can be tried again', async () => {
  // With alice as a participant, the run would be stored already.
  const {server} = await openRun({participant_ids: ['other']}, (chat) => chat.answerWith(502, 'GET'));
  const retry = await screen.findByText('Retry');
  server.reset();
  fireEvent.press(retry);
  expect(await screen.findByText('Release')).toBeTruthy();
});
