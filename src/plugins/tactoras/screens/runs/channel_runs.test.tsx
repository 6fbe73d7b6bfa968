import {createRun, disableRuns, enableRuns, finishRun} from '@chat_server/state/run';
import {connectedServer} from '@test/connected_server';
import {renderInApp} from '@test/render';
import {fireEvent, screen, waitFor} from '@testing-library/react-native';

import {PER_PAGE_DEFAULT} from '@/constants/headers';

import {handleTactoraReconnect} from '../../reconnect';
import {ChannelRuns} from './channel_runs';

const PLACE = {channel_id: 'channel', team_id: 'team', owner_user_id: 'user'};

test('more finished runs are offered beneath the finished ones only', async () => {
  const situation = await connectedServer({
    prepare: ({state}) => {
      enableRuns(state);
      for (let index = 0; index <= PER_PAGE_DEFAULT; index++) {
        finishRun(state, createRun(state, {name: `Release ${index}`, ...PLACE}, []));
      }
      createRun(state, {name: 'Current', ...PLACE}, []);
    },
  });
  await handleTactoraReconnect(situation.serverUrl);
  renderInApp(<ChannelRuns channelId='channel' />, situation);

  expect(await screen.findByText('Current')).toBeTruthy();
  fireEvent.press(screen.getByText('Finished'));
  await screen.findByText('Show More');
  fireEvent.press(screen.getByText('In Progress'));
  expect(await screen.findByText('Current')).toBeTruthy();
  expect(screen.queryByText('Show More')).toBeNull();
});

test('the list is empty while the server has its plugin turned off', async () => {
  const situation = await connectedServer({
    prepare: ({state}) => {
      enableRuns(state);
      finishRun(state, createRun(state, {name: 'Release', ...PLACE}, []));
    },
  });
  await handleTactoraReconnect(situation.serverUrl);
  renderInApp(<ChannelRuns channelId='channel' />, situation);
  await screen.findByText('Release');
  disableRuns(situation.server.state);
  await waitFor(() => expect(screen.queryByText('Release')).toBeNull());
  enableRuns(situation.server.state);
  await screen.findByText('Release');
});
