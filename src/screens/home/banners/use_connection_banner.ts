import {useEffect, useEffectEvent, useReducer} from 'react';

import type {PerformanceState} from '@/client/request_metrics';
import {SECOND} from '@/constants/durations';
import type {WebsocketState} from '@/managers/websocket/connection';
import {startTimer} from '@/platform/time';

export type Connection = {
  websocketState: WebsocketState;
  networkPerformanceState: PerformanceState;
  isUnreachable: boolean;
  isInForeground: boolean;
};

export type ConnectionNotice = WebsocketState | 'not_reachable' | 'slow';

type State = {
  visible: boolean;
  notice: ConnectionNotice;
  /** Nothing is said about the socket until it has been connected once. */
  isFirstConnection: boolean;
  wasConnected: boolean;
  /** Since the app came to the front. */
  hasSaidSlow: boolean;
};

const PASSING_NOTICES: ReadonlySet<ConnectionNotice> = new Set(['not_reachable', 'slow', 'connected']);
const PASSING_MS = 2 * SECOND;

/** Which notice about the connection shows, and for how long. */
export function useConnectionBanner(connection: Connection): {visible: boolean; notice: ConnectionNotice} {
  const {websocketState, networkPerformanceState, isUnreachable, isInForeground} = connection;
  const [state, tell] = useReducer(next, {
    visible: false,
    notice: 'not_connected',
    isFirstConnection: websocketState !== 'connected',
    wasConnected: websocketState === 'connected',
    hasSaidSlow: false,
  });

  useEffect(
    () => tell({websocketState, networkPerformanceState, isUnreachable, isInForeground}),
    [websocketState, networkPerformanceState, isUnreachable, isInForeground],
  );

  const passingNotice = isPassing(state) && state.notice;
  const endNotice = useEffectEvent(() => tell({...connection, isTimeUp: true}));
  useEffect(() => {
    const timer = passingNotice ? startTimer(PASSING_MS, () => endNotice()) : undefined;
    return () => timer?.cancel();
  }, [passingNotice]);

  return {visible: state.visible, notice: state.notice};
}

function next(state: State, {isTimeUp, ...connection}: Connection & {isTimeUp?: boolean}): State {
  if (!connection.isInForeground) {
    return {...state, visible: false, hasSaidSlow: false};
  }
  if (isTimeUp) {
    const closed = {...state, visible: false};
    // The line may have dropped again while the bar said that it was back.
    return state.notice === 'connected' ? judge(closed, connection) : closed;
  }
  return isPassing(state) ? state : judge(state, connection);
}

function judge(before: State, {websocketState, networkPerformanceState, isUnreachable}: Connection): State {
  if (isUnreachable) {
    return show(before, 'not_reachable');
  }
  const state = {...before, wasConnected: before.wasConnected && websocketState === 'connected'};
  if (websocketState === 'not_connected' && !state.isFirstConnection) {
    return show(state, 'not_connected');
  }
  if (networkPerformanceState === 'slow' && !state.hasSaidSlow) {
    return show({...state, hasSaidSlow: true}, 'slow');
  }
  if (websocketState === 'connected' && !state.wasConnected) {
    const connected = {...state, wasConnected: true, isFirstConnection: false};
    return state.isFirstConnection ? connected : show(connected, 'connected');
  }
  return websocketState === 'connecting' && !state.isFirstConnection ? show(state, 'connecting') : state;
}

function show(state: State, notice: ConnectionNotice): State {
  return {...state, visible: true, notice};
}

function isPassing({visible, notice}: State) {
  return visible && PASSING_NOTICES.has(notice);
}
