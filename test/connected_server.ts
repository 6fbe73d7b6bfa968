import {handlersOf} from '@/actions/websocket/events';
import {NetworkManager} from '@/client/network_manager';
import {WebsocketManager} from '@/managers/websocket/manager';
import {handleWebSocketEvent, handleReconnect, handleFirstConnect} from '@/managers/websocket/slots';
import {startUp} from '@/start_up';

import {eventually} from './eventually';
import {type SignedInServer, signedInServer, type Situation} from './signed_in_server';

const MARKER = 'custom_test_marker';

const connectedUrls: string[] = [];

afterEach(async () => {
  await Promise.all(connectedUrls.splice(0).map((serverUrl) => WebsocketManager.invalidateClient(serverUrl)));
  startUp();
});

/**
 * `signedInServer` with its websocket open, but without synchronisations: whatever is stored has come by an event.
 * `await handled()` waits for the handlers of all events so far, and throws if one of them has failed.
 */
export async function connectedServer(situation?: Situation) {
  const signedIn = await signedInServer(situation);
  const {serverUrl, server} = signedIn;
  const running: Array<Promise<unknown>> = [];
  let markerArrived = () => {};

  handleFirstConnect.fill(async () => undefined);
  handleReconnect.fill(async () => undefined);
  handleWebSocketEvent.fill((url, event) => {
    const handling = handlersOf(event.event).map(async (handle) => handle(url, event));
    // The end of a test cuts off what still runs.
    running.push(
      ...handling.map((work) => work.catch((error) => NetworkManager.findClient(url) && Promise.reject(error))),
    );
    if (event.event === MARKER) {
      markerArrived();
    }
  });

  async function handled() {
    await new Promise<void>((resolve) => {
      markerArrived = resolve;
      server.emit(MARKER, {});
    });
    await Promise.all(running.splice(0));
  }

  connectedUrls.push(serverUrl);
  await WebsocketManager.createClient(serverUrl, server.tokenFor('alice'));
  await WebsocketManager.initializeClient(serverUrl);
  await eventually(() => expect(server.requests).toContain('POST /api/v4/users/status/ids'));
  await handled();
  server.reset();
  return {...signedIn, handled};
}

/** Opens the websocket anew after a gap in the line, as often as it takes. */
export function reconnect({serverUrl, server}: Pick<SignedInServer, 'serverUrl' | 'server'>): Promise<void> {
  return eventually(async () => {
    await WebsocketManager.initializeClient(serverUrl);
    expect(server.isConnected('user')).toBe(true);
  });
}
