import {defineMessage} from 'react-intl';

import {type ActionResult, requestAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {forgetSessionEnds} from '@/actions/local/global';
import {prepareUnsent} from '@/actions/local/kept_texts';
import {prepareCommonSystemValues, setSystemValue} from '@/actions/local/system';
import {NetworkManager} from '@/client/network_manager';
import type {Client} from '@/client/rest';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {HEADER_X_TAVRINELLE_PREAUTH_SECRET} from '@/constants/headers';
import {HTTP_UNAUTHORIZED} from '@/constants/network';
import {getServerCredentials, removeServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {
  getAppDatabaseAndOperator,
  getServerDatabaseAndOperator,
  openDatabases,
  searchUrl,
} from '@/database/manager/open_databases';
import {getDeviceToken, getVoIPDeviceToken} from '@/database/queries/global';
import {getServer, getServerByIdentifier} from '@/database/queries/servers';
import {getCurrentUserId} from '@/database/queries/system';
import {IntuneManager} from '@/managers/enrolment/intune_manager';
import {wipeServerArtifacts} from '@/managers/ephemeral_mode/wipe';
import {canReceiveNotifications} from '@/managers/notifications/push_proxy';
import {confirmPlainHttp, confirmSignInByLink} from '@/managers/session/server_alerts';
import {passesGatesBeforeSignIn} from '@/managers/session/switching';
import {getCSRFFromCookie} from '@/platform/http';
import type {ClientConfig} from '@/types/config';
import type {RawUser} from '@/types/user';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {isErrorWithStatusCode, isPassingFailure} from '@/utils/errors';
import {getIntlShape} from '@/utils/intl';
import {logDebug, logError, logWarning} from '@/utils/log';
import {parseUrl} from '@/utils/url/parse';
import {getServerUrlAfterRedirect, type RedirectResult} from '@/utils/url/redirects';
import {removeProtocol} from '@/utils/url/rewrite';

import {restoreCommands} from './command';
import {doPing, releaseProbed} from './ping';
import {connectServer, loginEntry} from './sync/login';

const FAILED = defineMessage({
  id: 'mobile.oauth.failed_to_login',
  defaultMessage: 'Your login attempt failed. Please try again.',
});

/** When `failed` is false, the user is signed in. An `error` then means that some of the server's data is missing. */
export type SignInResult = {error?: unknown; failed: boolean};

type LoginArgs = {
  loginId: string;
  password: string;
  mfaToken?: string;
  ldapOnly?: boolean;
  config: ClientConfig;
  serverDisplayName: string;
};

type NewSession = {user: RawUser; displayName?: string; identifier?: string};

export function login(serverUrl: string, args: LoginArgs): Promise<SignInResult> {
  const {loginId, password, mfaToken, ldapOnly, config, serverDisplayName} = args;
  return signIn('login', serverUrl, async (client) => {
    const user = await client.login(loginId, password, mfaToken, ...(await getDeviceTokens()), ldapOnly);
    await takeCSRFFromCookie(serverUrl, client);
    // A server that demands a second factor refuses everything else until the user has one. Here it can say so.
    await client.getMe().catch((error: unknown) => {
      if (!isPassingFailure(error)) {
        throw error;
      }
    });
    return {user, displayName: serverDisplayName, identifier: config.DiagnosticId};
  });
}

export function ssoLogin(
  serverUrl: string,
  displayName: string,
  identifier: string,
  bearerToken: string,
  csrfToken: string,
  preauthSecret?: string,
  {isWanted = async () => true}: {isWanted?: (user: RawUser) => Promise<boolean>} = {},
): Promise<SignInResult> {
  return signIn('ssoLogin', serverUrl, async (client) => {
    const user = await completeSSOLogin(client, {token: bearerToken, csrf: csrfToken}, preauthSecret);
    if (!(await isWanted(user))) {
      throw new Error('The session belongs to another account than the user wanted');
    }
    return {user, displayName, identifier};
  });
}

export function ssoLoginWithCodeExchange(
  serverUrl: string,
  displayName: string,
  identifier: string,
  loginCode: string,
  {codeVerifier, state}: {codeVerifier: string; state: string},
  preauthSecret?: string,
): Promise<SignInResult> {
  return signIn('ssoLogin', serverUrl, async (client) => {
    const tokens = await client.exchangeSsoLoginCode(loginCode, codeVerifier, state);
    return {user: await completeSSOLogin(client, tokens, preauthSecret), displayName, identifier};
  });
}

/** Signs in through the device-management library, whose own checks take the place of the server's gates. */
export async function nativeEntraLogin(
  serverUrl: string,
  displayName: string,
  identifier: string,
  scope: string,
): Promise<SignInResult> {
  try {
    const {accessToken, identity} = await IntuneManager.login(serverUrl, [scope]);
    const openSession = async (client: Client) => {
      const user = await loginByAccessToken(serverUrl, client, accessToken, scope);
      await takeCSRFFromCookie(serverUrl, client);
      return {user, displayName, identifier};
    };
    const result = await signIn('nativeEntraLogin', serverUrl, openSession, {skipChecks: true});
    if (!result.failed && !(await IntuneManager.isManagedServer(serverUrl))) {
      await IntuneManager.enrollServer(serverUrl, identity).catch((error: unknown) => {
        logWarning('Intune MAM enrollment failed, MAM protection may not be configured properly', error);
        throw error;
      });
    }
    return result;
  } catch (error) {
    logError('nativeEntraLogin failed', error);
    return {error, failed: true};
  }
}

/**
 * Signs in with the token of a one-time link, which the user has agreed to. If the address redirects to another host,
 * the user is asked again. If they decline, the result has no `error`.
 */
export async function magicLinkLogin(linkServerUrl: string, token: string): Promise<SignInResult> {
  const server = await connectToLinkServer(linkServerUrl);
  if (!server) {
    return {failed: true};
  }
  if ('error' in server) {
    logDebug('error on magicLinkLogin', server.error);
    return {error: server.error, failed: true};
  }
  const serverUrl = server.url;
  const result = await signIn('magicLinkLogin', serverUrl, async (client) => {
    const config = await client.getClientConfigOld();
    await checkLinkedServer(serverUrl, config);
    const user = await client.loginByMagicLinkLogin(token, ...(await getDeviceTokens()));
    await takeCSRFFromCookie(serverUrl, client);
    const ping = await doPing(serverUrl, client, {verifyPushProxy: true});
    if (!('error' in ping) && ping.canReceiveNotifications) {
      await canReceiveNotifications(serverUrl, ping.canReceiveNotifications, getIntlShape(user.locale));
    }
    return {user, displayName: config.SiteName, identifier: config.DiagnosticId};
  });
  releaseProbed(serverUrl);
  return result;
}

/** Makes the checks of the form for a new server, before the one-time link is used up. */
async function checkLinkedServer(serverUrl: string, config: ClientConfig) {
  if (!config.DiagnosticId || (await getServerByIdentifier(config.DiagnosticId))?.lastActiveAt) {
    throw new Error('The server has no identifier, or is signed in already under another address');
  }
  if (!(await passesGatesBeforeSignIn(serverUrl, config))) {
    throw new Error('The device may not be used with this server');
  }
}

/** Stores what the ping before the sign-in has learnt about the push proxy. The server had no database then. */
async function addPushProxyVerificationStateFromLogin(serverUrl: string): Promise<ActionResult> {
  const state = EphemeralStore.getPushProxyVerificationState(serverUrl);
  const logText = 'error setting the push proxy verification state on login';
  return state ? setSystemValue(serverUrl, SYSTEM_IDENTIFIERS.PUSH_VERIFICATION_STATUS, state, logText) : {};
}

export function sendPasswordResetEmail(serverUrl: string, email: string): Promise<ActionResult<{status?: string}>> {
  return requestAction('sendPasswordResetEmail', serverUrl, (client) => client.sendPasswordResetEmail(email), {
    logoutCheck: 'off',
  });
}

export function getUserLoginType(serverUrl: string, loginId: string) {
  return requestAction('getUserLoginType', serverUrl, (client) => client.getUserLoginType(loginId), {
    log: logError,
    logoutCheck: 'off',
  });
}

/** All ways to sign in share this. It opens a session, sets the server up here, fetches its data and shows it. */
async function signIn(
  name: string,
  serverUrl: string,
  openSession: (client: Client) => Promise<NewSession>,
  {skipChecks = false} = {},
): Promise<SignInResult> {
  const wasSignedIn = openDatabases.serverDatabases.has(serverUrl);
  try {
    // Throws without the app's database, before the server has made a session that could not be kept.
    getAppDatabaseAndOperator();
    await storeSession(serverUrl, await openSession(NetworkManager.getClient(serverUrl)));
  } catch (error) {
    logDebug(`error on ${name}`, error);
    if (!wasSignedIn) {
      await discardSession(serverUrl).catch((cause: unknown) => logError('A failed sign-in left its session', cause));
    }
    return {error, failed: true};
  }
  return enterServer(serverUrl, skipChecks);
}

async function storeSession(serverUrl: string, {user, displayName, identifier}: NewSession) {
  await forgetSessionEnds(serverUrl);
  await DatabaseManager.createServerDatabase({config: {dbName: serverUrl, serverUrl, identifier, displayName}});
  await deleteDataOfOthers(serverUrl, user.id);
  if (!(await getServerCredentials(serverUrl)) || !(await getServer(serverUrl))) {
    throw Object.assign(new Error('The token or the list of servers could not be stored'), {intl: FAILED});
  }
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const changes = [
    prepareUnsent(database, serverUrl, user.id),
    operator.handleUsers({users: [user], prepareRecordsOnly: true}),
    prepareCommonSystemValues(operator, {currentUserId: user.id}),
  ];
  await storeChanges(operator, changes, 'storeSession');
  startDetached(restoreCommands(serverUrl), 'Restoring commands');
}

/** Deletes what another user has left here: only their token was lost, or deleting the data had failed. */
async function deleteDataOfOthers(serverUrl: string, userId: string) {
  const ownerId = await getCurrentUserId(getServerDatabaseAndOperator(serverUrl).database);
  if (ownerId && ownerId !== userId && !(await wipeServerArtifacts(serverUrl)).success) {
    throw new Error("The last user's data could not be deleted");
  }
}

/**
 * Takes back a session that could not be set up. If its token stayed stored, the next start would take the server for
 * signed in. The client stays for a new try.
 */
async function discardSession(serverUrl: string) {
  const client = NetworkManager.findClient(serverUrl);
  if (client?.hasToken) {
    client.setCredentialHeaders('', client.requestHeaders[HEADER_X_TAVRINELLE_PREAUTH_SECRET]);
    await removeServerCredentials(serverUrl);
    await DatabaseManager.deleteServerDatabase(serverUrl);
  }
}

async function enterServer(serverUrl: string, skip: boolean): Promise<SignInResult> {
  try {
    await addPushProxyVerificationStateFromLogin(serverUrl);
    const entry = await loginEntry({serverUrl});
    if ('error' in entry) {
      await connectServer(serverUrl);
    }
    await DatabaseManager.setActiveServerDatabase(serverUrl, {
      skipBiometricCheck: skip,
      skipJailbreakCheck: skip,
      skipMAMEnrollmentCheck: skip,
    });
    // The server may have ended the session meanwhile.
    const failed = !(await getServerCredentials(serverUrl));
    return 'error' in entry ? {error: entry.error, failed} : {failed};
  } catch (error) {
    logError('Entering the server after the sign-in failed', error);
    return {error, failed: false};
  }
}

function completeSSOLogin(client: Client, {token = '', csrf = ''}, preauthSecret?: string): Promise<RawUser> {
  client.setClientCredentials(token, preauthSecret);
  client.setCSRFToken(csrf);
  return client.getMe();
}

async function loginByAccessToken(serverUrl: string, client: Client, accessToken: string, scope: string) {
  const deviceTokens = await getDeviceTokens();
  try {
    return await client.loginByIntune(accessToken, ...deviceTokens);
  } catch (error) {
    if (!isErrorWithStatusCode(error) || error.status_code !== HTTP_UNAUTHORIZED) {
      throw error;
    }
    logDebug('nativeEntraLogin: Token expired, retrying');
    const renewed = await IntuneManager.login(serverUrl, [scope]);
    return client.loginByIntune(renewed.accessToken, ...deviceTokens);
  }
}

/** Finds the server of a link, which contains no scheme, and gives it a client. Undefined when the user declines. */
async function connectToLinkServer(linkServerUrl: string): Promise<RedirectResult | undefined> {
  // Without a scheme, "host:port" would be read as one, and the token would go by plain http.
  const linkUrl = `https://${removeProtocol(linkServerUrl)}`;
  const secure = await getServerUrlAfterRedirect(linkUrl);
  const found = 'error' in secure ? await getServerUrlAfterRedirect(linkServerUrl, {useHttp: true}) : secure;
  if ('error' in found) {
    return secure;
  }
  const isAgreedHost = parseUrl(found.url).host === parseUrl(linkUrl).host.toLowerCase();
  if (!isAgreedHost && !(await confirmSignInByLink(found.url, getIntlShape()))) {
    return undefined;
  }
  if (!(await confirmPlainHttp(found.url, getIntlShape()))) {
    return undefined;
  }
  // The link's user would take over the client and the stored messages of the one who is signed in there.
  if (searchUrl(found.url)) {
    return {error: new Error('The link leads to a server that is signed in already')};
  }
  return NetworkManager.createClient(found.url).then(
    () => found,
    (error: unknown) => ({error}),
  );
}

function getDeviceTokens() {
  return Promise.all([getDeviceToken(), getVoIPDeviceToken()]);
}

async function takeCSRFFromCookie(serverUrl: string, client: Client) {
  client.setCSRFToken((await getCSRFFromCookie(serverUrl)) ?? '');
}
