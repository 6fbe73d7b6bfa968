import {useEffect, useEffectEvent, useReducer} from 'react';

import {SECOND} from '@/constants/durations';
import type {Outage} from '@/managers/websocket/outage';
import {startTimer} from '@/platform/time';

export type Connection = {outage: Outage | undefined; isSlow: boolean; isInForeground: boolean};

export type ConnectionNotice = Outage | 'connected' | 'slow';

type State = {
  visible: boolean;
  /** Stays while the bar closes. */
  notice: ConnectionNotice;
  /** Whether a slow network has been announced since the app came to the front. */
  hasSaidSlow: boolean;
};

const PASSING_MS = 2 * SECOND;

/** An outage shows as long as it lasts; its end and a slow network show for a moment. */
export function useConnectionBanner(connection: Connection): {visible: boolean; notice: ConnectionNotice} {
  const {outage, isSlow, isInForeground} = connection;
  const [state, tell] = useReducer(next, {visible: false, notice: 'not_connected', hasSaidSlow: false});
  useEffect(() => tell({outage, isSlow, isInForeground}), [outage, isSlow, isInForeground]);

  const passingNotice = isPassing(state) && state.notice;
  const endNotice = useEffectEvent(() => tell({...connection, isTimeUp: true}));
  useEffect(() => {
    const timer = passingNotice ? startTimer(PASSING_MS, () => endNotice()) : undefined;
    return () => timer?.cancel();
  }, [passingNotice]);

  return {visible: state.visible, notice: state.notice};
}

function next(state: State, {outage, isSlow, isInForeground, isTimeUp}: Connection & {isTimeUp?: boolean}): State {
  if (!isInForeground) {
    return {...state, visible: false, hasSaidSlow: false};
  }
  if (outage) {
    return {...state, visible: true, notice: outage};
  }
  if (state.visible && !isTimeUp) {
    return isPassing(state) ? state : {...state, notice: 'connected'};
  }
  return isSlow && !state.hasSaidSlow ? {visible: true, notice: 'slow', hasSaidSlow: true} : {...state, visible: false};
}

function isPassing({visible, notice}: State) {
  return visible && (notice === 'connected' || notice === 'slow');
}
