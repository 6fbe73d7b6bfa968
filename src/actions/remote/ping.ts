import {defineMessages} from 'react-intl';

import {NetworkManager} from '@/client/network_manager';
import type {Client} from '@/client/rest';
import {ClientError, getResponseHeader} from '@/client/rest/error';
import {HEADER_X_REJECT_REASON} from '@/constants/headers';
import {HTTP_FORBIDDEN, HTTP_UNAUTHORIZED} from '@/constants/network';
import {PUSH_PROXY_RESPONSE_VERIFIED, PUSH_PROXY_STATUS_VERIFIED} from '@/constants/push_proxy';
import {findServerDatabase} from '@/database/manager/open_databases';
import {getDeviceToken} from '@/database/queries/global';
import {getPushVerificationStatus} from '@/database/queries/system';
import {TransportError} from '@/platform/http';
import {logDebug} from '@/utils/log';
import {isRecord} from '@/utils/type_tests';

type PingOptions = {verifyPushProxy?: boolean; timeout?: number; preauthSecret?: string};
/** With `isNoServer`, something has answered at the address, but no chat server. */
type PingResult = {canReceiveNotifications?: string} | {error: unknown; isPreauthError?: boolean; isNoServer?: boolean};

const DEFAULT_TIMEOUT_MS = 5000;

const messages = defineMessages({
  needsCertificate: {
    id: 'mobile.server_requires_client_certificate',
    defaultMessage: 'Server requires client certificate for authentication.',
  },
  failed: {id: 'mobile.server_ping_failed', defaultMessage: 'Cannot connect to the server.'},
});

/** Whether the server answers and, if asked, whether it can push to this device. */
export function doPing(serverUrl: string, client: Client, options: PingOptions = {}): Promise<PingResult> {
  return ping(serverUrl, client, options).catch(toFailure);
}

/**
 * Pings through a new client, which the following sign-in uses. A server that is signed in keeps its client: a new one
 * has no token, so its next request would be refused and end the session.
 */
export async function probeServer(serverUrl: string, options: PingOptions = {}): Promise<PingResult> {
  const isSignedIn = hasSession(serverUrl);
  let client: Client;
  try {
    client = await NetworkManager[isSignedIn ? 'makeClient' : 'createClient'](
      serverUrl,
      undefined,
      options.preauthSecret,
    );
  } catch (error) {
    logDebug('error on doPing', error);
    return {error};
  }
  try {
    return await ping(serverUrl, client, options);
  } catch (error) {
    if (!lacksCertificate(error) && !lacksSecret(error)) {
      releaseProbed(serverUrl);
    }
    return toFailure(error);
  }
}

/** Drops the client that a probe has left, unless somebody has signed in through it. */
export function releaseProbed(serverUrl: string): void {
  if (!hasSession(serverUrl)) {
    NetworkManager.invalidateClient(serverUrl);
  }
}

function hasSession(serverUrl: string) {
  return Boolean(NetworkManager.findClient(serverUrl)?.hasToken);
}

async function ping(serverUrl: string, client: Client, {verifyPushProxy, timeout = DEFAULT_TIMEOUT_MS}: PingOptions) {
  const needsProof = verifyPushProxy && !(await isPushProxyVerified(serverUrl));
  const {data} = await client.ping(needsProof ? await getDeviceToken() : undefined, timeout);
  if (!verifyPushProxy) {
    return {};
  }
  return {canReceiveNotifications: needsProof ? pushProxyAnswerOf(data) : PUSH_PROXY_RESPONSE_VERIFIED};
}

async function isPushProxyVerified(serverUrl: string) {
  const database = findServerDatabase(serverUrl);
  return database !== undefined && (await getPushVerificationStatus(database)) === PUSH_PROXY_STATUS_VERIFIED;
}

function pushProxyAnswerOf(data: unknown): string | undefined {
  const answer = isRecord(data) ? data.CanReceiveNotifications : undefined;
  if (answer === null) {
    return PUSH_PROXY_RESPONSE_VERIFIED;
  }
  return typeof answer === 'string' || typeof answer === 'boolean' ? String(answer) : undefined;
}

function toFailure(cause: unknown): PingResult {
  logDebug('error on doPing', cause);
  const error = {intl: lacksCertificate(cause) ? messages.needsCertificate : messages.failed};
  if (lacksSecret(cause)) {
    return {error, isPreauthError: true};
  }
  return isNoServer(cause) ? {error, isNoServer: true} : {error};
}

function isNoServer(error: unknown) {
  return (
    error instanceof ClientError &&
    (error.status_code === 404 || !(error.status_code || error.details instanceof TransportError))
  );
}

function lacksCertificate(error: unknown) {
  return error instanceof ClientError && error.status_code === HTTP_UNAUTHORIZED;
}

function lacksSecret(error: unknown) {
  return (
    error instanceof ClientError &&
    error.status_code === HTTP_FORBIDDEN &&
    getResponseHeader(error.headers, HEADER_X_REJECT_REASON) === 'pre-auth'
  );
}
