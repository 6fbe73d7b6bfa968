// Node's own timers go on while a test replaces the global ones.
import {clearInterval, setInterval} from 'node:timers';

import {startAgents} from './agents';
import {createCast} from './cast';
import {serveApi} from './http/api';
import {createControls, type Fate} from './http/controls';
import {type Backend, listen, type ListenerOptions} from './http/listener';
import {describeRequest, type ReceivedRequest} from './http/request';
import {startLiveliness} from './lively';
import {type Amounts, seedBulk} from './seed/bulk';
import {seedMinimal} from './seed/minimal';
import {seedOrganisation} from './seed/organisation';
import {createSockets} from './sockets';
import {createLag} from './state/lag';
import {sendDuePosts} from './state/scheduled_post';
import {createState} from './state/state';

export type ChatServerOptions = ListenerOptions & {
  /** 'minimal' if not given. */
  seed?: 'organisation' | 'minimal';
  /** Whether the organisation's people write now and then. */
  lively?: boolean;
};

export type ChatServer = Awaited<ReturnType<typeof startChatServer>>;

const WEBSOCKET_PATH = '/api/v4/websocket';

export async function startChatServer({seed = 'minimal', lively = false, ...options}: ChatServerOptions = {}) {
  const state = createState();
  const cast = createCast(state);
  const sockets = createSockets(state);
  const {controls, record, fateOf} = createControls();
  const {lag, stateFor} = createLag(state);

  function decide(request: ReceivedRequest): Promise<Fate> {
    if (state.isRecording) {
      record(request);
    }
    return fateOf(request);
  }

  const backend: Backend = {
    serve: (message, response) => serveApi(state, message, response, decide, stateFor),
    upgrade: async (message, socket, head) => {
      const request = describeRequest(message);
      if (request.path === WEBSOCKET_PATH && (await fateOf(request)) === 'handle') {
        sockets.accept(message, socket, head);
      } else {
        socket.destroy();
      }
    },
  };
  const listener = await listen(backend, options);

  // The app tells servers apart by their diagnostic id, and must know this one again after a restart.
  Object.assign(state.config, {SiteURL: listener.url, DiagnosticId: `practice${listener.port}`});
  if (seed === 'organisation') {
    seedOrganisation(state, cast);
  } else {
    seedMinimal(cast);
  }
  lag(Number(process.env.LAG_MS ?? 0));
  const scheduler = setInterval(() => sendDuePosts(state), 1000).unref();
  const stopAgents = startAgents(state);
  const stopLiveliness = lively ? startLiveliness(state, sockets.controls.isConnected) : undefined;

  /** Goes offline until `start`, and keeps its state. Websockets cannot be resumed afterwards. */
  async function stop(): Promise<void> {
    sockets.controls.dropSockets({forget: true});
    await listener.stop();
  }

  return {
    ...listener,
    ...controls,
    ...sockets.controls,
    ...cast,
    state,
    stop,
    lag,
    /** Adds large amounts for benchmarks, and returns the channels that it has made. */
    addMany: (amounts: Amounts) => seedBulk(state, cast, amounts),
    /** Lifts every control and forgets the requests and frames so far. The state stays. */
    reset: () => {
      controls.reset();
      sockets.reset();
    },
    close: async () => {
      lag(0);
      clearInterval(scheduler);
      stopAgents();
      stopLiveliness?.();
      await stop();
    },
  };
}
