import type {UserModel} from '@/database/models/user';
import {compareNames} from '@/utils/collator';
import {unique} from '@/utils/lists';
import {displayUsername} from '@/utils/user';

import type {CallSession} from './state';

/** Sorts by who shares a screen, then by the time of raised hands, then by who is not muted, and else by name. */
export function sortSessions(
  locale: string,
  sessions: Readonly<Record<string, CallSession>> = {},
  screenSessionId?: string,
): CallSession[] {
  const places = Object.values(sessions).map((session) => ({
    session,
    order: [session.sessionId === screenSessionId ? 0 : 1, session.raisedHand || Infinity, session.muted ? 1 : 0],
    name: displayUsername(session.userModel, locale),
  }));
  return places
    .sort((a, b) => {
      const differing = a.order.findIndex((value, index) => value !== b.order[index]);
      // Raised hands are sorted by time only.
      const isByName = differing === -1 || (differing === 2 && a.session.raisedHand > 0);
      return isByName ? compareNames(locale, a.name, b.name) : a.order[differing] < b.order[differing] ? -1 : 1;
    })
    .map(({session}) => session);
}

/** In the order in which the hands went up. */
export function getHandsRaised(sessions: Readonly<Record<string, CallSession>>): CallSession[] {
  return Object.values(sessions)
    .filter(({raisedHand}) => raisedHand > 0)
    .sort((a, b) => a.raisedHand - b.raisedHand);
}

/** Somebody on two devices counts once. */
export function userIds(sessions: readonly CallSession[]): string[] {
  return unique(sessions.map(({userId}) => userId));
}

export function withUsers(
  sessions: Readonly<Record<string, CallSession>>,
  users: ReadonlyMap<string, UserModel>,
): Record<string, CallSession> {
  return Object.fromEntries(
    Object.entries(sessions).map(([id, session]) => [id, {...session, userModel: users.get(session.userId)}]),
  );
}
