import {defineMessages, type IntlShape} from 'react-intl';

import {fetchConfigAndLicense} from '@/actions/remote/config';
import {probeServer} from '@/actions/remote/ping';
import {DeepLink} from '@/constants/deep_links';
import {getServerCredentials} from '@/database/credentials';
import type {ServersModel} from '@/database/models/app/servers';
import {getServerByDisplayName, getServerByIdentifier} from '@/database/queries/servers';
import {alreadyConnectedText, confirmPlainHttp, pingFailureText} from '@/managers/session/server_alerts';
import {passesGatesBeforeSignIn} from '@/managers/session/switching';
import type {ClientConfig} from '@/types/config';
import {parseDeepLink} from '@/utils/deep_links';
import {getErrorMessage} from '@/utils/errors';
import {isValidUrl, parseUrl} from '@/utils/url/parse';
import {getServerUrlAfterRedirect} from '@/utils/url/redirects';
import {sanitizeUrl} from '@/utils/url/rewrite';

import {type Refusal, secretOf, type ServerDraft} from './draft';
import {serverMessages} from './messages';

export type ReachedServer = {serverUrl: string; config: ClientConfig; pushAnswer?: string};

type Attempt = {
  intl: IntlShape;
  /** The time limit of the ping. */
  timeout?: number;
  /** Asked after each wait. Once it says no, nothing further is started. */
  isWanted: () => boolean;
};

const messages = defineMessages({
  empty: {id: 'mobile.server_url.empty', defaultMessage: 'Please enter a valid server URL'},
  invalid: {id: 'mobile.server_url.invalid_format', defaultMessage: 'URL must start with http:// or https://'},
  noDiagnosticId: {
    id: 'mobile.diagnostic_id.empty',
    defaultMessage:
      'A DiagnosticId value is missing for this server. Contact your system admin to review this value and restart the server.',
  },
});

/**
 * Finds out whether the user may sign in there. Nothing when the attempt was given up, or a device gate has said no.
 */
export async function connectToServer(
  typed: ServerDraft,
  attempt: Attempt,
): Promise<ReachedServer | Refusal | undefined> {
  const draft = {...typed, url: serverIn(typed.url)};
  const {intl, timeout, isWanted} = attempt;
  const preauthSecret = secretOf(draft);

  const mistake = await findMistake(draft, intl);
  if (mistake || !isWanted()) {
    return mistake;
  }

  const found = await findServer(draft.url, preauthSecret, isWanted);
  if (!found || !isWanted()) {
    return badUrl(intl.formatMessage(serverMessages.unreachable));
  }
  if (!(await confirmPlainHttp(found, intl)) || !isWanted()) {
    return undefined;
  }

  const {serverUrl, ping} = await probeUpwards(found, {verifyPushProxy: true, timeout, preauthSecret}, isWanted);
  if ('error' in ping) {
    return {field: ping.isPreauthError ? 'preauthSecret' : 'url', message: pingFailureText(ping, intl)};
  }
  return isWanted() ? checkServer(serverUrl, ping.canReceiveNotifications, attempt) : undefined;
}

/** Takes the server out of an address that users copy from their browser, which may also name a channel or message. */
function serverIn(url: string): string {
  const link = parseDeepLink(sanitizeUrl(url), {asServer: true});
  const [scheme] = /^\s*[a-z][\w+.-]*:\/\//i.exec(url) ?? [''];
  return link.type === DeepLink.Invalid ? url : scheme + link.data.serverUrl;
}

async function findMistake({url, displayName}: ServerDraft, intl: IntlShape): Promise<Refusal | undefined> {
  if (!url.trim()) {
    return badUrl(intl.formatMessage(messages.empty));
  }
  if (!isValidUrl(sanitizeUrl(url))) {
    return badUrl(intl.formatMessage(messages.invalid));
  }
  if (await isSignedIn(await getServerByDisplayName(displayName))) {
    return {field: 'displayName', message: intl.formatMessage(serverMessages.nameTaken)};
  }
  return undefined;
}

/** Tries https first, and then plain http, unless the user has typed "https://". */
async function findServer(url: string, preauthSecret: string | undefined, isWanted: () => boolean) {
  let found = await getServerUrlAfterRedirect(url, {preauthSecret});
  if ('error' in found && isWanted() && !/^\s*https:/i.test(url)) {
    found = await getServerUrlAfterRedirect(url, {preauthSecret, useHttp: true});
  }
  return 'error' in found ? undefined : found.url;
}

/** The address may be that of a page, such as an invitation or the one that the server redirects to. */
async function probeUpwards(address: string, options: Parameters<typeof probeServer>[1], isWanted: () => boolean) {
  let serverUrl = address;
  let ping = await probeServer(serverUrl, options);
  // Above a server that is only down there may be another one.
  while ('error' in ping && ping.isNoServer && isWanted()) {
    const parent = serverUrl.replace(/\/[^/]*$/, '');
    if (!parseUrl(parent).host) {
      break;
    }
    serverUrl = parent;
    ping = await probeServer(serverUrl, options);
  }
  return {serverUrl, ping};
}

async function checkServer(serverUrl: string, pushAnswer: string | undefined, {intl, isWanted}: Attempt) {
  const answer = await fetchConfigAndLicense(serverUrl, {fetchOnly: true});
  if ('error' in answer) {
    return badUrl(getErrorMessage(answer.error, intl));
  }
  const {config} = answer;
  if (!config?.DiagnosticId) {
    return badUrl(intl.formatMessage(messages.noDiagnosticId));
  }
  if (!(await passesGatesBeforeSignIn(serverUrl, config, isWanted))) {
    return undefined;
  }
  const connected = await getServerByIdentifier(config.DiagnosticId);
  if (connected && (await isSignedIn(connected))) {
    return badUrl(alreadyConnectedText(intl, connected.displayName));
  }
  return {serverUrl, config, pushAnswer};
}

/** Checks the address by which the server is stored, which need not be the one that was typed. */
async function isSignedIn(server: ServersModel | undefined) {
  return Boolean(server?.lastActiveAt && (await getServerCredentials(server.url))?.token);
}

function badUrl(message: string): Refusal {
  return {field: 'url', message};
}
