import {createRun, enableRuns} from '@chat_server/state/run';
import {connectedServer} from '@test/connected_server';
import {renderInApp} from '@test/render';
import {fireEvent, screen, waitFor} from '@testing-library/react-native';
import {Text} from 'react-native';

import {connectRouter} from '@/managers/navigation/root';
import {testDevice} from '@/platform/testing';

import {useTactoraRunsButton} from './channel';
import {isFollowed} from './followed';
import {handleTactoraReconnect} from './reconnect';

const RUNS = 'GET /plugins/tactoras/api/v0/runs';

function Button() {
  const button = useTactoraRunsButton('channel');
  return button ? <Text onPress={button.onPress}>{button.count}</Text> : null;
}

test.each([
  {known: 'no run', runs: 0, isAnswered: true, opened: 'tactoras_create_quick_checklist'},
  {known: 'one run', runs: 1, isAnswered: true, opened: 'tactora_run'},
  {known: 'nothing yet', runs: 1, isAnswered: false, opened: 'tactora_runs'},
])("a channel's button for its runs, of which it knows $known, opens $opened", async (situation) => {
  const {runs, isAnswered, opened} = situation;
  const connected = await connectedServer({
    prepare: ({state}) => {
      enableRuns(state);
      Array.from({length: runs}, () =>
        createRun(state, {name: 'Run', channel_id: 'channel', team_id: 'team', owner_user_id: 'other'}, []),
      );
    },
  });
  const {serverUrl, server} = connected;
  await handleTactoraReconnect(serverUrl);
  const release = isAnswered ? undefined : server.stall(RUNS);
  const connection = connectRouter(testDevice.router.port);
  renderInApp(<Button />, connected);
  const button = await screen.findByText(isAnswered && runs > 0 ? `${runs}` : '+');
  await waitFor(() => expect(isFollowed(serverUrl, 'channel')).toBe(isAnswered));
  fireEvent.press(button);
  await waitFor(() => expect(testDevice.router.moves().at(-1)?.pathname).toMatch(new RegExp(`/${opened}$`)));
  connection.remove();
  release?.();
});
