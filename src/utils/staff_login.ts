import {LocalConfig} from '@/constants/local_config';
import {CALLBACK_SCHEME, STAFF_APP_LOGIN_URL, STAFF_TICKET_ROUTE} from '@/constants/staff_login';
import {getManagedConfig} from '@/platform/device_gates';
import {plainFetch} from '@/platform/http';

import {safeParseJSON} from './json';
import {logDebug} from './log';
import type {Challenge} from './pkce';
import {buildQueryString} from './query_string';
import {ensureString, isRecord} from './type_tests';
import {parseUrl} from './url/parse';
import {isSameAddress, stripTrailingSlashes} from './url/rewrite';

export {createChallenge as createStaffLoginChallenge} from './pkce';

export type StaffCallback =
  | {kind: 'ticket'; ticket: string}
  | {kind: 'error'; reason: 'state' | 'denied' | 'missing'; message?: string};

type Redemption = {ok: true; token: string; csrf: string} | {ok: false; message: string};

export function buildStaffAppUrl({codeChallenge, state}: Challenge): string {
  return STAFF_APP_LOGIN_URL + buildQueryString({code_challenge: codeChallenge, state});
}

export function isStaffLoginCallback(url?: string): boolean {
  return url?.startsWith(CALLBACK_SCHEME) ?? false;
}

export function parseStaffLoginCallback(url: string, expectedState: string): StaffCallback {
  const query = new URLSearchParams(parseUrl(url).search);
  if (query.get('state') !== expectedState) {
    return {kind: 'error', reason: 'state'};
  }
  const error = query.get('error');
  if (error) {
    return {kind: 'error', reason: 'denied', message: query.get('error_description') || error};
  }
  const ticket = query.get('ticket');
  return ticket ? {kind: 'ticket', ticket} : {kind: 'error', reason: 'missing'};
}

/**
 * Whether the staff login is offered for this server. Whoever gets a ticket with its verifier can enter the firm's
 * server as that person. So where the device's owner or the build names a server, the login is for that one only, and
 * not over plain http unless it is named so.
 */
export function hasStaffLogin(serverUrl: string): boolean {
  const firmUrl = getManagedConfig()?.serverUrl || LocalConfig.DefaultServerUrl;
  const isNamedPlain = parseUrl(firmUrl).protocol === 'http:';
  return !firmUrl || (isSameAddress(serverUrl, firmUrl) && (serverUrl.startsWith('https:') || isNamedPlain));
}

/** Trades the staff app's one-time ticket for a session. It never throws; the message is the server's, or empty. */
export async function redeemStaffTicket(serverUrl: string, ticket: string, codeVerifier: string): Promise<Redemption> {
  if (!hasStaffLogin(serverUrl)) {
    return {ok: false, message: ''};
  }
  try {
    const response = await plainFetch(stripTrailingSlashes(serverUrl) + STAFF_TICKET_ROUTE, {
      method: 'POST',
      headers: {'Content-Type': 'application/json', 'X-Requested-With': 'XMLHttpRequest'},
      body: JSON.stringify({ticket, code_verifier: codeVerifier}),
    });
    const body = safeParseJSON(await response.text());
    const field = (name: string) => (isRecord(body) ? ensureString(body[name]) : '');
    const [token, csrf] = [field('token'), field('csrf')];
    return response.ok && token && csrf ? {ok: true, token, csrf} : {ok: false, message: field('error')};
  } catch (error) {
    logDebug('error on redeemStaffTicket', error);
    return {ok: false, message: ''};
  }
}
