import type {RawUserStatus} from '@/types/user';

import {publish} from './events';
import type {ChatState} from './state';

export const STATUSES = ['online', 'away', 'dnd', 'offline'] as const;

export function statusOf(state: ChatState, userId: string): RawUserStatus {
  return state.statuses.get(userId) ?? {user_id: userId, status: 'offline', manual: false, last_activity_at: 0};
}

/** Stores the status that the user has chosen. Any but "online" stays, whether they are connected or not. */
export function chooseStatus(state: ChatState, userId: string, status: string, dndEndTime = 0): RawUserStatus {
  return saveStatus(state, {user_id: userId, status, manual: status !== 'online', dnd_end_time: dndEndTime});
}

export function setPresence(state: ChatState, userId: string, status: 'online' | 'offline'): void {
  const current = statusOf(state, userId);
  if (!current.manual && current.status !== status) {
    saveStatus(state, {user_id: userId, status, manual: false});
  }
}

/** Only the user gets an event. Everybody else's app asks from time to time. */
function saveStatus(state: ChatState, fields: RawUserStatus): RawUserStatus {
  const {user_id, status} = fields;
  state.statuses.set(user_id, {...fields, last_activity_at: state.clock.now()});
  publish(state, 'status_change', {user_id, status}, {user_id});
  return statusOf(state, user_id);
}
