import type {WebsocketEvents} from '@/constants/websocket';

import {isTeamMember} from './access';
import type {ChatState} from './state';

export type EventName = (typeof WebsocketEvents)[keyof typeof WebsocketEvents] | `custom_${string}`;

/**
 * An event goes to one user, a channel's members or a team's members: the narrowest id counts. Without any, all get it.
 */
export type Audience = {
  user_id?: string;
  channel_id?: string;
  team_id?: string;
  omitUserId?: string;
  omitConnectionId?: string;
};

/** A function if the data differs from user to user. */
export type EventData = Record<string, unknown> | ((userId: string) => Record<string, unknown>);

export type ServerEvent = {name: EventName; data: EventData; audience: Audience};

export function publish(state: ChatState, name: EventName, data: EventData, audience: Audience = {}): void {
  state.listeners.forEach((listener) => listener({name, data, audience}));
}

export function isMeantFor(state: ChatState, audience: Audience, userId: string): boolean {
  if (audience.omitUserId === userId) {
    return false;
  }
  if (audience.user_id) {
    return audience.user_id === userId;
  }
  if (audience.channel_id) {
    return state.channelMembers.has(audience.channel_id, userId);
  }
  return !audience.team_id || isTeamMember(state, audience.team_id, userId);
}
