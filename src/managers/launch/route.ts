import {firstValueFrom} from 'rxjs';

import {removeLastViewedChannelIdAndServer, removeLastViewedThreadIdAndServer} from '@/actions/local/global';
import {storePlace} from '@/actions/local/team_history';
import {switchToChannelById} from '@/actions/remote/channel_switch';
import {appEntry} from '@/actions/remote/sync/app';
import {pushNotificationEntry} from '@/actions/remote/sync/notification';
import {fetchAndSwitchToThread} from '@/actions/remote/thread';
import {Launch} from '@/constants/launch';
import {LocalConfig} from '@/constants/local_config';
import {Screens} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {getServerCredentials} from '@/database/credentials';
import {findServerDatabase, openDatabases} from '@/database/manager/open_databases';
import type {ServerDataOperator} from '@/database/operator/server';
import {
  getLastViewedChannelIdAndServer,
  getLastViewedTeamIdAndServer,
  getLastViewedThreadIdAndServer,
  getOnboardingViewed,
} from '@/database/queries/global';
import {getThemeForCurrentTeam} from '@/database/queries/preference';
import {getActiveServerUrl, getAllServers, getServer} from '@/database/queries/servers';
import {getCurrentTeamId, getLastFullSync} from '@/database/queries/system';
import {queryMyTeams} from '@/database/queries/team';
import {router} from '@/managers/navigation/navigate';
import {propsToParams} from '@/managers/navigation/params';
import {getRouterPath} from '@/managers/navigation/paths';
import type {LaunchProps} from '@/managers/navigation/screen_props';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {whenOpened} from '@/managers/reading';
import type {Target} from '@/platform/router';
import {pageOrigin} from '@/platform/runtime';
import {sessionValue} from '@/platform/session_value';
import {getDefaultThemeByAppearance, setThemeDefaults} from '@/theme/defaults';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {logInfo} from '@/utils/log';

import {hasLastOpeningFailed, reopen} from './reopening';

export type LaunchRoute = {
  route: string;
  params: Partial<LaunchProps> & {theme?: Theme};
  /** A reopened channel or thread, above the home. */
  above?: Target;
};

/**
 * The link that was followed by somebody who must sign in first. It is stored because the sign-in has an address of its
 * own, and a browser may reload that page.
 */
export const launchBeforeSignIn = sessionValue<LaunchProps>('launch before sign-in');

/** Chooses between sign-in, team selection and home, and starts what the launch asks for. Never waits for a server. */
export async function determineRouteFromLaunchProps(props: LaunchProps): Promise<LaunchRoute> {
  const {serverUrl} = props;
  if (!serverUrl || !(await getServerCredentials(serverUrl))) {
    const route = getRouterPath((await needsOnboarding()) ? Screens.ONBOARDING : Screens.SERVER);
    const isPlainColdStart = props.launchType === Launch.Normal && props.coldStart;
    const launch = (isPlainColdStart && launchBeforeSignIn.get()) || props;
    launchBeforeSignIn.set(launch.launchType === Launch.DeepLink ? launch : undefined);
    return {route, params: {...launch, ...(await getSignedOutServer(launch)), theme: getDefaultThemeByAppearance()}};
  }
  const database = findServerDatabase(serverUrl);
  const theme = await (database && getThemeForCurrentTeam(database).catch(() => undefined));
  EphemeralStore.setTheme(theme ? setThemeDefaults(theme) : getDefaultThemeByAppearance());
  const above = await followLaunch(serverUrl, props);
  const home = {...(await determineAuthenticatedRoute(serverUrl, props)), above};
  // If the session has ended meanwhile, the home would cover what opens then: another server, or the sign-in.
  return (await getServerCredentials(serverUrl))
    ? home
    : determineRouteFromLaunchProps({...props, serverUrl: await getActiveServerUrl()});
}

/** The server that a plain start suggests for the next sign-in. */
async function getSignedOutServer({launchType, serverUrl}: LaunchProps) {
  if (serverUrl || launchType !== Launch.Normal) {
    return undefined;
  }
  const server = (await getServer(pageOrigin ?? '')) ?? (await getAllServers()).at(-1);
  return server && {serverUrl: server.url, displayName: server.displayName};
}

/** Closes all open screens and shows the route. */
export function openLaunchRoute({route, params, above}: LaunchRoute): void {
  router()?.replace({pathname: route, params: propsToParams(params)}, above);
}

/** The home, or the team selection for a user without a team. */
export async function getStartScreen(serverUrl: string): Promise<typeof Screens.HOME | typeof Screens.SELECT_TEAM> {
  const database = findServerDatabase(serverUrl);
  const teamCount = await (database &&
    queryMyTeams(database)
      .fetchCount()
      .catch(() => 0));
  return teamCount || (await awaitsItsTeams(serverUrl)) ? Screens.HOME : Screens.SELECT_TEAM;
}

/** Whoever has a server needs no onboarding, even if they came in by a link and never saw it. */
async function needsOnboarding() {
  return LocalConfig.ShowOnboarding && !(await getOnboardingViewed()) && (await getAllServers()).length === 0;
}

async function determineAuthenticatedRoute(serverUrl: string, params: LaunchProps) {
  const isHome = (await getStartScreen(serverUrl)) === Screens.HOME;
  logInfo(isHome ? 'Route app to Home screen' : 'Route app to Teams screen');
  return {route: getRouterPath(isHome ? Screens.CHANNEL_LIST : Screens.SELECT_TEAM), params};
}

/** A database that lives in memory or was lost has no teams before its first synchronisation, though the user has. */
async function awaitsItsTeams(serverUrl: string) {
  const database = findServerDatabase(serverUrl);
  const [lastSync, team] = await Promise.all([
    database && getLastFullSync(database).catch(() => 0),
    getLastViewedTeamIdAndServer(),
  ]);
  return !lastSync && team?.server_url === serverUrl && Boolean(team.team_id);
}

async function followLaunch(serverUrl: string, {launchType, coldStart, launchError, extra}: LaunchProps) {
  const tapped = !launchError && extra && 'payload' in extra && extra.userInteraction ? extra : undefined;
  if (launchType === Launch.Notification && tapped?.payload.channel_id) {
    startDetached(pushNotificationEntry(serverUrl, tapped, 'Notification'), 'Opening what the notice names');
    return undefined;
  }
  const isPlainColdStart = launchType === Launch.Normal && coldStart;
  const above = isPlainColdStart ? await reopenLastViewed(serverUrl) : undefined;
  if (isPlainColdStart || launchType === Launch.DeepLink || launchType === Launch.Notification) {
    // Waits until the stored messages show, because handling the server's answers would delay them.
    startDetached(
      firstValueFrom(whenOpened()).then(() => appEntry(serverUrl)),
      'Starting the synchronisation',
    );
  }
  return above;
}

async function reopenLastViewed(serverUrl: string) {
  if (hasLastOpeningFailed()) {
    logInfo('The app did not get through what it opened last, so this start reopens nothing');
    await closeLastViewed(serverUrl);
  }
  const [channel, thread] = await Promise.all([getLastViewedChannelIdAndServer(), getLastViewedThreadIdAndServer()]);
  if (thread?.server_url === serverUrl && thread.thread_id) {
    PerformanceMetricsManager.setLoadTarget('THREAD');
    // A phone reopens no channel beneath the thread. The next start would, though the user has seen the list since.
    startDetached(removeLastViewedChannelIdAndServer(), 'Forgetting the closed channel');
    return reopen(() => fetchAndSwitchToThread(serverUrl, thread.thread_id));
  }
  if (channel?.server_url === serverUrl && channel.channel_id) {
    PerformanceMetricsManager.setLoadTarget('CHANNEL');
    return reopen(() => switchToChannelById(serverUrl, channel.channel_id));
  }
  PerformanceMetricsManager.setLoadTarget('HOME');
  return undefined;
}

/**
 * Forgets what was opened last. A tablet opens something beside the list at each start: now that is the drafts, which
 * it can hardly freeze on.
 */
async function closeLastViewed(serverUrl: string) {
  const operator = openDatabases.serverDatabases.get(serverUrl)?.operator;
  await Promise.all([
    removeLastViewedChannelIdAndServer(),
    removeLastViewedThreadIdAndServer(),
    operator && showDrafts(operator),
  ]);
}

async function showDrafts(operator: ServerDataOperator) {
  const place = {teamId: await getCurrentTeamId(operator.database), id: Screens.GLOBAL_DRAFTS};
  await storePlace(operator, place, [], 'closeLastViewed');
}
