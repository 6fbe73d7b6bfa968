import {stopClock} from '@test/clock';
import {eventually} from '@test/eventually';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, screen} from '@testing-library/react-native';

import {WebsocketManager} from '@/managers/websocket/manager';

import {ConnectionWarning} from './warnings';

test('a server whose proxy lets no websocket through is not called unreachable', async () => {
  const {serverUrl, server} = await signedInServer();
  stopClock();
  server.answerByProxy(502, '/websocket');
  await WebsocketManager.createClient(serverUrl, server.tokenFor('alice'));
  await WebsocketManager.initializeClient(serverUrl);
  renderInApp(<ConnectionWarning serverUrl={serverUrl} />);
  await eventually(() => {
    act(() => jest.advanceTimersByTime(100));
    expect(screen.getByText(/./)).toHaveTextContent('New messages arrive late');
  });
});
