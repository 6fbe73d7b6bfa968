import type {IntlShape} from 'react-intl';

import {joinIfNeededAndSwitchToChannel} from '@/actions/remote/channel_link';
import {makeDirectChannel} from '@/actions/remote/direct_channel';
import {magicLinkLogin} from '@/actions/remote/sign_in';
import {fetchUsersByUsernames} from '@/actions/remote/user';
import {DeepLink} from '@/constants/deep_links';
import {Launch} from '@/constants/launch';
import {Screens} from '@/constants/screens';
import {Sso} from '@/constants/sso';
import {getServerDatabaseAndOperator, searchUrl} from '@/database/manager/open_databases';
import {getActiveServerUrl, getAllServers} from '@/database/queries/servers';
import {getCurrentUser, queryUsersByUsername} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {alertErrorWithFallback, errorBadChannel, errorUnknownUser} from '@/managers/alerts';
import {beginChoice, openAnswer} from '@/managers/choice';
import {determineRouteFromLaunchProps, openLaunchRoute} from '@/managers/launch/route';
import {finishSignOn} from '@/managers/launch/unfinished_sign_on';
import {isLockedOut} from '@/managers/managed_app/server_lock';
import {alertServerDenied, alertServerUnreadable, confirmSignInByLink} from '@/managers/session/server_alerts';
import {addNewServer} from '@/managers/session/server_screens';
import {openHomeOf} from '@/managers/session/switching';
import {tellingFailure} from '@/managers/snack_bar';
import {links} from '@/platform/links';
import type {Subscription} from '@/platform/types';
import {type ParsedDeepLink, parseDeepLink, type ValidDeepLink} from '@/utils/deep_links';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {getIntlShape} from '@/utils/intl';
import {logError, logInfo} from '@/utils/log';
import {declareSlot} from '@/utils/slot';
import {isStaffLoginCallback} from '@/utils/staff_login';
import {isSameAddress} from '@/utils/url/rewrite';

import {alertLinkRefused} from './link_alerts';
import {navigateToRoot, updateParams} from './navigate';
import {showPermalink} from './permalink';
import {NavigationStore} from './store';

const CHANNEL_LINKS = new Set<string>([DeepLink.Channel, DeepLink.DirectMessage, DeepLink.GroupMessage]);

/** Opens a checklist run, fetching it where needed. Resolves to the obstacle, if there is one. */
export const openTactoraRun = declareSlot(
  'openTactoraRun',
  async (_serverUrl: string, _runId: string): Promise<'tactorasOff' | 'runNotFound' | undefined> => 'tactorasOff',
);

/** Follows the links that other apps hand to the running app. */
export function listenForLinks(): Subscription {
  async function follow(url: string) {
    if ((await parseAndHandleDeepLink(url, {asServer: true})).error) {
      alertInvalidDeepLink(getIntlShape());
    }
  }
  return links.onIncoming((url) => {
    if (url && !isSignInCallback(url)) {
      startDetached(follow(url), 'Following a link');
    } else if (url && NavigationStore.getFocusedScreen() !== Screens.SSO) {
      startDetached(takeLateSignOn(url), 'Finishing a sign-on');
    }
  });
}

/**
 * Android has ended the app during a sign-on, and the user has opened it again before they were done on the provider's
 * page. So no screen waits for the answer any more.
 */
async function takeLateSignOn(callbackUrl: string) {
  const activeUrl = await getActiveServerUrl();
  await finishSignOn(callbackUrl);
  if ((await getActiveServerUrl()) !== activeUrl) {
    await leaveSignIn();
  }
}

export function parseAndHandleDeepLink(
  url: string,
  {intl, location, asServer}: {intl?: IntlShape; location?: string; asServer?: boolean} = {},
) {
  return handleDeepLink(parseDeepLink(url, {asServer}), intl, location);
}

/**
 * Opens what the link leads to, on whichever server, unless the user chooses something else meanwhile. For an unknown
 * server it opens the sign-in instead.
 */
export async function handleDeepLink(
  link: ParsedDeepLink,
  intl?: IntlShape,
  location?: string,
): Promise<{error: boolean}> {
  if (link.type === DeepLink.Invalid) {
    return {error: true};
  }
  try {
    const serverUrl = searchUrl(link.data.serverUrl);
    if (!serverUrl) {
      return await enterServer(link, intl);
    }
    const isNewest = beginChoice();
    // A launch chooses the server by itself.
    if (NavigationStore.getVisibleScreen()) {
      await openHomeOf(serverUrl);
    }
    const {database} = getServerDatabaseAndOperator(serverUrl);
    const texts = intl ?? getIntlShape((await getCurrentUser(database))?.locale || undefined);
    if (isNewest()) {
      await openTarget(serverUrl, database, link, texts);
    }
    return {error: false};
  } catch (error) {
    logError('Failed to open channel from deeplink', error, location);
    return {error: true};
  }
}

/**
 * Opens a link that was pressed in the app. Pages of other sites can have addresses like a channel's. They open outside
 * the app, and at once: nothing may be read before that (see `openLink`).
 */
export async function followPressedLink(link: ValidDeepLink, intl: IntlShape): Promise<{error: boolean}> {
  const isForeign = CHANNEL_LINKS.has(link.type) && !searchUrl(link.data.serverUrl);
  return isForeign ? {error: true} : handleDeepLink(link, intl);
}

export function alertInvalidDeepLink(intl: IntlShape): void {
  // Does not log the link itself, which may contain a token.
  logInfo('A link that could not be followed was dropped.');
  alertErrorWithFallback(intl, undefined, {
    id: 'mobile.deep_link.invalid',
    defaultMessage: 'This link you are trying to open is invalid.',
  });
}

export function isSignInCallback(url: string): boolean {
  const beginnings = [
    Sso.REDIRECT_URL_SCHEME,
    Sso.REDIRECT_URL_SCHEME_DEV,
    links.signInRedirectUrl(Sso.REDIRECT_URL_SCHEME),
  ];
  return beginnings.some((beginning) => url.startsWith(beginning)) || isStaffLoginCallback(url);
}

async function enterServer(link: ValidDeepLink, intl?: IntlShape) {
  const {serverUrl} = link.data;
  if (await isSignedInTo(serverUrl)) {
    alertServerUnreadable(intl ?? getIntlShape());
    return {error: false};
  }
  if (link.type === DeepLink.MagicLink) {
    return signInByLink(serverUrl, link.data.token, intl);
  }
  if (NavigationStore.getFocusedScreen() === Screens.SERVER) {
    updateParams<typeof Screens.SERVER>({serverUrl});
  } else if (!isSigningIn()) {
    addNewServer(EphemeralStore.getTheme(), serverUrl, undefined, link);
  }
  return {error: false};
}

/** Whether the user is signed in to the server, also if its database could not be opened. */
async function isSignedInTo(address: string) {
  const servers = await getAllServers();
  return servers.some(({url, lastActiveAt}) => lastActiveAt > 0 && isSameAddress(url, address));
}

async function signInByLink(serverUrl: string, token: string, intl = getIntlShape()) {
  if (isLockedOut(serverUrl)) {
    alertServerDenied(intl);
    return {error: false};
  }
  if (!(await confirmSignInByLink(`https://${serverUrl}`, intl))) {
    return {error: false};
  }
  const {error, failed} = await magicLinkLogin(serverUrl, token);
  if (error) {
    logError('Failed to do magic link login', error);
  } else if (!failed) {
    await leaveSignIn();
  }
  return {error: Boolean(error)};
}

/** Shows the server that the user has signed in to by a link, if a sign-in screen is open. */
async function leaveSignIn() {
  if (isSigningIn()) {
    openLaunchRoute(
      await determineRouteFromLaunchProps({launchType: Launch.Normal, serverUrl: await getActiveServerUrl()}),
    );
  }
}

/** All screens for signing in to another server are listed as "(add". */
function isSigningIn() {
  return ['(unauthenticated)', '(add'].some((group) => NavigationStore.isScreenInStack(group));
}

async function openTarget(serverUrl: string, database: Database, link: ValidDeepLink, intl: IntlShape) {
  switch (link.type) {
    case DeepLink.Channel:
    case DeepLink.GroupMessage: {
      const [channel, team] = [{name: link.data.channelName}, {name: link.data.teamName}];
      const opening = joinIfNeededAndSwitchToChannel(serverUrl, channel, team, errorBadChannel, intl);
      return startDetached(opening, 'Opening a linked channel');
    }
    case DeepLink.DirectMessage:
      return openConversation(serverUrl, database, link.data.userName, intl);
    case DeepLink.Permalink:
      // A permalink opens above all screens but the terms of service. The terms close, and come again by themselves.
      if (NavigationStore.isToSOpen()) {
        await navigateToRoot();
      }
      return startDetached(showPermalink(serverUrl, link.data.teamName, link.data.postId), 'Showing a permalink');
    case DeepLink.TactoraRuns: {
      const obstacle = await openTactoraRun(serverUrl, link.data.tactoraRunId);
      return obstacle && alertLinkRefused(intl, obstacle);
    }
    case DeepLink.Tactoras:
      return alertLinkRefused(intl, 'onlyRuns');
    case DeepLink.TactoraRunsRetrospective:
      return alertLinkRefused(intl, 'noRetrospective');
    case DeepLink.MagicLink:
      return alertLinkRefused(intl, 'alreadySignedIn');
    case DeepLink.Server:
      return undefined;
  }
}

async function openConversation(serverUrl: string, database: Database, username: string, intl: IntlShape) {
  async function find() {
    const stored = await queryUsersByUsername(database, [username]).fetch();
    return stored.length > 0 ? {users: stored} : fetchUsersByUsernames(serverUrl, [username]);
  }
  const opening = openAnswer(find, async ({users: [user]}) => {
    if (user) {
      return makeDirectChannel(serverUrl, user.id);
    }
    errorUnknownUser(intl);
    return {};
  });
  startDetached(tellingFailure(opening), 'Opening a linked conversation');
}
