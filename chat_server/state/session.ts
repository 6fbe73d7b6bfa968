/*
 * Opens login sessions, looks them up by token and swaps ageing tokens for new ones. The sessions
 * map is keyed by the current token, while a second map leads from a replaced token to its
 * successor for a short time. Lookups go through that second map first, so requests carrying
 * either token reach the same session object.
 */
import {DAY, SECOND} from '@/constants/durations';

import {sessionExpired} from '../http/errors';
import {newId} from './ids';
import type {ChatState, Mail, Session} from './state';

const SESSION_LENGTH = 30 * DAY;
const OLD_TOKEN_SERVES = 30 * SECOND;

export function createSession(state: ChatState, userId: string, deviceId = ''): Session {
  const now = Date.now();
  const session = {
    id: newId(),
    token: newId(),
    tokenCreateAt: now,
    user_id: userId,
    device_id: deviceId,
    create_at: now,
    expires_at: now + SESSION_LENGTH,
    props: {csrf: newId(), os: 'Android'},
  };
  state.sessions.set(session.token, session);
  return session;
}

export function findSession(state: ChatState, token: string): Session | undefined {
  const session = state.sessions.get(state.replacedTokens.get(token) ?? token);
  // An expired session or one of a deleted user counts as absent here, but stays in the map.
  return session && session.expires_at > Date.now() && !state.users.get(session.user_id)?.delete_at
    ? session
    : undefined;
}

/**
 * Returns a new token once the one of a request is too old. It does so again for requests that still use the old one,
 * since the first answer may have been lost.
 */
export function renewToken(state: ChatState, token: string): string | undefined {
  const replacement = state.replacedTokens.get(token);
  if (replacement) {
    return replacement;
  }
  const session = state.sessions.get(token);
  // With a lifetime of Infinity the age is always smaller, so no token is ever renewed.
  if (!session || Date.now() - session.tokenCreateAt < state.tokenLifetime) {
    return undefined;
  }
  // Changes the stored object in place and leaves expires_at alone, so renewal does not lengthen
  // the session.
  Object.assign(session, {token: newId(), tokenCreateAt: Date.now()});
  state.sessions.set(session.token, session);
  state.sessions.delete(token);
  state.replacedTokens.set(token, session.token);
  // unref keeps this timer from holding the process open.
  setTimeout(() => state.replacedTokens.delete(token), OLD_TOKEN_SERVES).unref();
  return session.token;
}

export function requireSession(state: ChatState, token: string): Session {
  const session = findSession(state, token);
  if (!session) {
    throw sessionExpired();
  }
  return session;
}

export function sessionsOf(state: ChatState, userId: string): Session[] {
  return [...state.sessions.values()].filter((session) => session.user_id === userId);
}

export function sendMail(state: ChatState, mail: Mail): void {
  state.outbox.push(mail);
  state.onMail(mail);
}
