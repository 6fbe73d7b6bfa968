/*
 * Runs the chat's websockets: it ties each socket to a session, passes on the events of the state
 * and answers what clients ask. One listener on the state offers every event to every connection,
 * where it is filtered, numbered, kept and sent. Frames from clients go the other way, through
 * reply and act to call signalling or to perform. Connections stay in a shared map when their
 * socket closes, so that connect can resume them by id and number. The controls disturb this on
 * purpose, and reset undoes the lasting faults.
 */
import type {IncomingMessage} from 'node:http';
import type {Duplex} from 'node:stream';

import {decode} from '@msgpack/msgpack';
import {type WebSocket, WebSocketServer} from 'ws';

import {type CallLine, createCallSignalling} from './calls/signalling';
import {ApiError, sessionExpired} from './http/errors';
import {Input, Query} from './http/input';
import {bearerToken, describeRequest, parseJson} from './http/request';
import {type ServerEvent, isMeantFor} from './state/events';
import {newId} from './state/ids';
import {announceTyping} from './state/post';
import {findSession} from './state/session';
import type {ChatState, Session} from './state/state';
import {setPresence} from './state/status';

/** How many events a client can miss and still resume. */
const BACKLOG_SIZE = 128;

/** A connection outlives its socket, so that a client that comes back gets what it has missed. */
type Connection = {
  id: string;
  session: Session;
  /**
   * Counts missed frames too, so that a client that resumes finds no gap.
   */
  nextSeq: number;
  backlog: string[];
  /**
   * Frames numbered while there was no socket. Set back to 0 on resuming.
   */
  missed: number;
  socket?: WebSocket;
};

export function createSockets(state: ChatState) {
  // With noServer, ws opens no port and gets its sockets through accept. A frame above 64 KiB
  // makes it close the socket.
  const server = new WebSocketServer({noServer: true, maxPayload: 64 * 1024});
  const connections = new Map<string, Connection>();
  const frames: unknown[] = [];
  const faults = {eventsToLose: 0, isDeaf: false};
  const calls = createCallSignalling(state);

  // offer may delete the connection it is given; a Map allows that during forEach.
  state.listeners.add((event) => connections.forEach((connection) => offer(connection, event)));

  function accept(message: IncomingMessage, stream: Duplex, head: Buffer): void {
    const {url, path, headers} = describeRequest(message);
    server.handleUpgrade(message, stream, head, (socket) =>
      serve(socket, new Query(url.slice(path.length)), bearerToken(headers)),
    );
  }

  /** A browser cannot send the token as a header; it sends it in its first frame. */
  function serve(socket: WebSocket, query: Query, headerToken: string): void {
    // Stays undefined without a valid header token. The socket is kept open, so that the client
    // can still authenticate by a frame.
    let connection = connect(socket, query, headerToken);

    function act(action: string, data: Input): unknown {
      if (action === 'authentication_challenge') {
        // A repeated challenge keeps the connection there is. After a wrong token it is still
        // undefined, and the next check refuses the action.
        connection ??= connect(socket, query, data.field('token').text());
      }
      if (!connection || !findSession(state, connection.session.token)) {
        throw sessionExpired();
      }
      return calls.isCallAction(action)
        ? calls.perform(callLineOf(connection), action, data)
        : perform(state, connection.session, action, data);
    }

    socket.on('message', (bytes: Buffer, isBinary) => {
      // Comes before the check for deafness, so text frames that get no answer are recorded as
      // well.
      if (state.isRecording && !isBinary) {
        frames.push(parseJson(bytes));
      }
      if (!faults.isDeaf) {
        // Decoding is passed as a function, so that its errors are caught inside reply.
        reply(socket, () => (isBinary ? new Input(decode(bytes)) : Input.parse(bytes.toString())), act);
      }
    });
    // Node throws an "error" event that has no listener, which would end the process.
    socket.on('error', () => socket.terminate());
    // When a client resumes, its old socket may close after the new one has taken its place. The
    // comparison keeps that late event from disconnecting the new socket.
    socket.on('close', () => connection?.socket === socket && disconnect(connection));
  }

  function connect(socket: WebSocket, query: Query, token: string): Connection | undefined {
    const session = findSession(state, token);
    if (!session) {
      return undefined;
    }
    // The greeting comes before the presence, so hello is number 0 and the status change follows
    // it.
    const connection = resume(socket, query, session) ?? greet(socket, session);
    setPresence(state, session.user_id, 'online');
    return connection;
  }

  function resume(socket: WebSocket, query: Query, session: Session): Connection | undefined {
    const connection = connections.get(query.text('connection_id'));
    if (connection?.session !== session) {
      return undefined;
    }
    // If the next number is 5 and the client expects 2, it has missed 3 frames: 2, 3 and 4.
    const missed = connection.nextSeq - Number(query.text('sequence_number'));
    // Written as a negation so that NaN, from a number that cannot be read, is refused too. A
    // negative count means that the client claims frames it was never sent.
    if (!(missed >= 0 && missed <= connection.backlog.length)) {
      return undefined;
    }
    connection.socket?.terminate();
    Object.assign(connection, {socket, missed: 0});
    // Counting from the length matters when nothing was missed: slice(-0) would send the whole
    // backlog again.
    connection.backlog.slice(connection.backlog.length - missed).forEach((frame) => socket.send(frame));
    return connection;
  }

  function greet(socket: WebSocket, session: Session): Connection {
    const connection = {id: newId(), session, nextSeq: 0, backlog: [], missed: 0, socket};
    connections.set(connection.id, connection);
    const data = {connection_id: connection.id, server_version: state.config.Version};
    socket.send(nextFrame(connection, {name: 'hello', data, audience: {user_id: session.user_id}}));
    return connection;
  }

  function callLineOf(connection: Connection): CallLine {
    const {id, session} = connection;
    const audience = {user_id: session.user_id};
    // Goes through offer and not straight to the socket, so that call events are numbered and kept
    // for a resume like others.
    return {id, userId: session.user_id, send: (name, data) => offer(connection, {name, data, audience})};
  }

  function disconnect(connection: Connection): void {
    // Cleared first, so that isConnected below does not count this socket. A user with another
    // open connection stays online.
    connection.socket = undefined;
    calls.lost(connection.id);
    if (!isConnected(connection.session.user_id)) {
      setPresence(state, connection.session.user_id, 'offline');
    }
  }

  function offer(connection: Connection, event: ServerEvent): void {
    // Checked on every event, even one meant for others, since nothing else removes a stale
    // connection. The limit is passed at 129 missed frames, and the next event drops it.
    if (!findSession(state, connection.session.token) || connection.missed > BACKLOG_SIZE) {
      connections.delete(connection.id);
      connection.socket?.close();
      return;
    }
    if (
      !isMeantFor(state, event.audience, connection.session.user_id) ||
      event.audience.omitConnectionId === connection.id
    ) {
      return;
    }
    // Numbered only after the filter; otherwise events meant for others would look like gaps to
    // this client.
    const frame = nextFrame(connection, event);
    if (!connection.socket) {
      connection.missed += 1;
    } else if (faults.eventsToLose > 0) {
      faults.eventsToLose -= 1;
    } else {
      connection.socket.send(frame);
    }
  }

  function isConnected(userId?: string): boolean {
    return [...connections.values()].some(({socket, session}) => socket && (!userId || session.user_id === userId));
  }

  const controls = {
    /** Every frame that clients have sent. */
    frames,
    /** Whether this user, or anybody, has an open and authenticated websocket. */
    isConnected,
    /** Breaks every websocket. With `forget`, none can be resumed, as after a restart. */
    dropSockets: ({forget = false} = {}) => {
      server.clients.forEach((socket) => socket.terminate());
      // Done at once, without waiting for the close events. Those then find the socket already
      // cleared and do nothing.
      connections.forEach((connection) => connection.socket && disconnect(connection));
      if (forget) {
        connections.clear();
        calls.clear();
      }
    },
    /** Gives the next event its number but does not send it, so that the client sees a gap. */
    loseNextEvent: () => {
      faults.eventsToLose += 1;
    },
    /** Leaves what clients send unanswered, pings too. */
    ignoreFrames: () => {
      faults.isDeaf = true;
    },
  };

  function reset(): void {
    // Empties the array in place, because controls hands out this same array.
    frames.length = 0;
    Object.assign(faults, {eventsToLose: 0, isDeaf: false});
  }

  return {accept, controls, reset};
}

function nextFrame(connection: Connection, {name, data, audience}: ServerEvent): string {
  const {user_id = '', channel_id = '', team_id = '', omitUserId} = audience;
  // Data given as a function is worked out for each connection's user, so one event can differ
  // between viewers.
  const frame = JSON.stringify({
    event: name,
    data: typeof data === 'function' ? data(connection.session.user_id) : data,
    broadcast: {user_id, channel_id, team_id, omit_users: omitUserId ? {[omitUserId]: true} : null},
    seq: connection.nextSeq++,
  });
  // Keeps the newest 128 frames: the frame numbered 128 pushes out number 0.
  connection.backlog = [...connection.backlog, frame].slice(-BACKLOG_SIZE);
  return frame;
}

function reply(socket: WebSocket, read: () => Input, act: (action: string, data: Input) => unknown): void {
  // Remains 0 if the frame cannot be read or has no number. No answer could then be matched to it,
  // so the socket is just closed.
  let seq = 0;
  try {
    const frame = read();
    seq = frame.field('seq').number();
    const data = act(frame.field('action').text(), frame.field('data'));
    socket.send(JSON.stringify({status: 'OK', seq_reply: seq, data}));
  } catch (error) {
    if (seq) {
      socket.send(JSON.stringify({status: 'FAIL', seq_reply: seq, error}));
    }
    // A 401 is answered first and then closes the socket; after other errors a numbered frame
    // leaves it open.
    if (!seq || (error instanceof ApiError && error.status === 401)) {
      socket.close();
    }
  }
}

function perform(state: ChatState, session: Session, action: string, data: Input): unknown {
  switch (action) {
    case 'authentication_challenge':
      // The work is done in act, which has checked the session by now; this only lets reply say
      // OK.
      return undefined;
    case 'ping':
      return {text: 'pong', version: state.config.Version, server_time: Date.now()};
    case 'user_typing':
      return announceTyping(state, session.user_id, data.field('channel_id').text(), data.field('parent_id').text(''));
    default:
      throw new ApiError(400, 'api.web_socket_router.bad_action.app_error', 'Unknown websocket action.');
  }
}
