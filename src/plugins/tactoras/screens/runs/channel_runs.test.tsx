import {createRun, enableRuns, finishRun} from '@chat_server/state/run';
import {connectedServer} from '@test/connected_server';
import {renderInApp} from '@test/render';
import {fireEvent, screen} from '@testing-library/react-native';

import {PER_PAGE_DEFAULT} from '@/constants/headers';

import {handleTactoraReconnect} from '../../reconnect';
import {ChannelRuns} from './channel_runs';

test('more finished runs are offered beneath the finished ones only', async () => {
  const situation = await connectedServer({
    prepare: ({state}) => {
      enableRuns(state);
      const place = {channel_id: 'channel', team_id: 'team', owner_user_id: 'user'};
      for (let index = 0; index <= PER_PAGE_DEFAULT; index++) {
        finishRun(state, createRun(state, {name: `Release ${index}`, ...place}, []));
      }
      createRun(state, {name: 'Current', ...place}, []);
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
