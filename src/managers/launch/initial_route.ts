import {removePosts} from '@/actions/local/post';
import {hasServerEndedSession} from '@/actions/remote/session';
import {DeepLink} from '@/constants/deep_links';
import {Events} from '@/constants/events';
import {Launch} from '@/constants/launch';
import {Post} from '@/constants/post';
import {NOTIFICATION_TYPE} from '@/constants/push_notification';
import {Screens} from '@/constants/screens';
import {getAllServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {findServerDatabase, openDatabases, searchUrl} from '@/database/manager/open_databases';
import {queryPostsByType} from '@/database/queries/post';
import {getActiveServer, getActiveServerUrl} from '@/database/queries/servers';
import {handleDeepLink, isSignInCallback} from '@/managers/navigation/deep_links';
import {getRouterPath} from '@/managers/navigation/paths';
import type {LaunchProps} from '@/managers/navigation/screen_props';
import {convertToNotificationData, getServerUrlFromNotification, isUnverified} from '@/managers/notifications/record';
import {events} from '@/platform/events';
import {links} from '@/platform/links';
import {notifications, type RawNotification} from '@/platform/notifications';
import {hideSplash} from '@/platform/runtime';
import {getLaunchPropsFromDeepLink} from '@/utils/deep_links';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';

import {determineRouteFromLaunchProps, type LaunchRoute} from './route';
import {finishSignOn} from './unfinished_sign_on';

const COLD_START: LaunchProps = {launchType: Launch.Normal, coldStart: true};

/** The first route of the app, by what has launched it. */
export async function determineInitialRoute(): Promise<LaunchRoute> {
  const server = await getActiveServer();
  if (server?.persistenceFlag === 'wiped') {
    const params = {serverUrl: server.url, displayName: server.displayName || server.url};
    return {route: getRouterPath(Screens.DATA_ERASED), params};
  }
  const url = await links.initial();
  if (url && isSignInCallback(url)) {
    // After a failure, the form opens with the server's address for another attempt.
    const failedServerUrl = await finishSignOn(url);
    return failedServerUrl ? determineRouteFromDeeplink(failedServerUrl) : determineRoute(COLD_START);
  }
  if (url) {
    return determineRouteFromDeeplink(url);
  }
  const notice = await notifications.getInitialNotification();
  return notice && mayLaunch(notice) ? determineRouteFromNotification(notice) : determineRoute(COLD_START);
}

async function determineRouteFromDeeplink(url: string) {
  const props = getLaunchPropsFromDeepLink(url, {coldStart: true});
  const link = props.extra;
  if (link.type === DeepLink.Invalid) {
    return determineRoute(props);
  }
  const serverUrl = searchUrl(link.data.serverUrl);
  switch (link.type) {
    case DeepLink.MagicLink: {
      // The link makes the app ask a question, which the splash screen would cover.
      hideSplash();
      // The link is used up even if it fails. It is not passed on, so that nothing follows it again or sees its token.
      const {error} = await handleDeepLink(link);
      return determineRoute(error ? {...getLaunchPropsFromDeepLink('', {coldStart: true}), serverUrl} : COLD_START);
    }
    case DeepLink.Server:
      return determineRoute(serverUrl ? {...COLD_START, serverUrl} : props);
    default:
      return determineRoute({...props, serverUrl, launchError: !serverUrl});
  }
}

function mayLaunch(notice: RawNotification) {
  const type = notice.payload?.type;
  return type === NOTIFICATION_TYPE.MESSAGE || (type === NOTIFICATION_TYPE.SESSION && !isUnverified(notice));
}

async function determineRouteFromNotification(notice: RawNotification) {
  const extra = convertToNotificationData(notice);
  EphemeralStore.setProcessingNotification(extra.identifier);
  const serverUrl = await getServerUrlFromNotification(extra).catch(() => undefined);
  if (serverUrl && extra.payload.type === NOTIFICATION_TYPE.SESSION) {
    startDetached(endExpiredSession(serverUrl), 'Asking whether the session has ended');
    return determineRoute(COLD_START);
  }
  return determineRoute({launchType: Launch.Notification, coldStart: true, extra, serverUrl, launchError: !serverUrl});
}

async function endExpiredSession(serverUrl: string) {
  if (await hasServerEndedSession(serverUrl)) {
    events.emit(Events.SESSION_EXPIRED, serverUrl);
  }
}

/** A launch without a known server concerns the active one. */
async function determineRoute(props: LaunchProps) {
  startDetached(cleanupEphemeralPosts(), 'Removing the ephemeral posts');
  // A server whose database cannot be read is signed in, but may be missing in the list.
  const activeUrl = (await getActiveServerUrl()) || (await getAllServerCredentials()).at(0)?.serverUrl;
  const serverUrl = props.serverUrl ?? activeUrl;
  // The screens show the active server, so the launch makes its own server active.
  if (serverUrl && serverUrl !== activeUrl && findServerDatabase(serverUrl)) {
    await DatabaseManager.setActiveServerDatabase(serverUrl);
  }
  return determineRouteFromLaunchProps({...props, serverUrl});
}

async function cleanupEphemeralPosts() {
  const types = [Post.POST_TYPES.EPHEMERAL, Post.POST_TYPES.EPHEMERAL_ADD_TO_CHANNEL];
  const removals = [...openDatabases.serverDatabases].map(async ([serverUrl, {database}]) => {
    const posts = await Promise.all(types.map((type) => queryPostsByType(database, type).fetch()));
    return removePosts(serverUrl, posts.flat());
  });
  await Promise.all(removals);
}
