// The handle by which a journey drives the page. Only a test build has it.

import {firstValueFrom, filter} from 'rxjs';

import {orThrow} from '@/actions/frame';
import {storePostsForChannel} from '@/actions/local/channel_posts';
import {storeGlobal} from '@/actions/local/global';
import {switchToChannelById} from '@/actions/remote/channel_switch';
import {fetchConfigAndLicense} from '@/actions/remote/config';
import {probeServer} from '@/actions/remote/ping';
import {createPost, retryFailedPost} from '@/actions/remote/post_create';
import {logout} from '@/actions/remote/session';
import {login} from '@/actions/remote/sign_in';
import {POSTS} from '@/constants/action_type';
import {Launch} from '@/constants/launch';
import {type ScreenName, Screens} from '@/constants/screens';
import {Tutorial} from '@/constants/tutorial';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getActiveServerUrl} from '@/database/queries/servers';
import {queryShownPosts} from '@/database/queries/shown_posts';
import {sql} from '@/database/records/sql';
import {determineRouteFromLaunchProps, openLaunchRoute} from '@/managers/launch/route';
import {navigateToScreen, router} from '@/managers/navigation/navigate';
import {propsToParams} from '@/managers/navigation/params';
import type {Opening} from '@/managers/navigation/screen_props';
import {NavigationStore} from '@/managers/navigation/store';
import {files} from '@/platform/files';
import {logFile} from '@/platform/logs';
import {deleteDatabase, openDriver} from '@/platform/sqlite';
import type {RawPost} from '@/types/post';
import {startDetached} from '@/utils/detached';
import {isPostFailed, isPostPendingOrFailed} from '@/utils/post';

export const testApp = {
  /** Resolves when home is shown, or the team selection for a user without a team. */
  async signIn(serverUrl: string, username: string, password: string): Promise<void> {
    orThrow(await probeServer(serverUrl));
    const {config} = orThrow(await fetchConfigAndLicense(serverUrl, {fetchOnly: true}));
    const serverDisplayName = config.SiteName || serverUrl;
    const {error} = await login(serverUrl, {loginId: username, password, config, serverDisplayName});
    if (error) {
      throw error;
    }
    // A one-time hint would lie over whatever the journey is about.
    await Promise.all(Object.values(Tutorial).map((key) => storeGlobal(key, true)));
    openLaunchRoute(await determineRouteFromLaunchProps({launchType: Launch.Normal, serverUrl}));
    await whenShown((screens) => screens.includes(Screens.CHANNEL_LIST) || screens.includes(Screens.SELECT_TEAM));
  },

  async signOut(): Promise<void> {
    await logout(await getActiveServerUrl());
  },

  open<Screen extends ScreenName>(screen: Screen, ...props: Opening<Screen>): void {
    navigateToScreen(screen, ...props);
  },

  /** Opens a page that lies below others, such as one of the settings or of a channel's info. */
  openPath(pathname: string, props: object): void {
    router()?.push({pathname, params: propsToParams(props)});
  },

  async openChannel(channelId: string): Promise<void> {
    orThrow(await switchToChannelById(await getActiveServerUrl(), channelId));
  },

  /** Sends messages faster than any hand could, and waits for none of them. */
  async send(channelId: string, messages: string[]): Promise<void> {
    const serverUrl = await getActiveServerUrl();
    for (const message of messages) {
      startDetached(createPost(serverUrl, {channel_id: channelId, root_id: '', message}), 'Sending');
    }
  },

  /** Presses "Try Again" on each message that has it. */
  async retryFailed(channelId: string): Promise<void> {
    const serverUrl = await getActiveServerUrl();
    const failed = (await listedPosts(channelId)).filter(isPostFailed);
    await Promise.all(failed.map((post) => retryFailedPost(serverUrl, post)));
  },

  /** What the channel's list holds, drawn or not. */
  async messages(channelId: string): Promise<Array<{text: string; isSent: boolean}>> {
    return (await listedPosts(channelId)).map((post) => ({text: post.message, isSent: !isPostPendingOrFailed(post)}));
  },

  /** Stores a page of a channel's history, of any length, as if it had been fetched. */
  async storePosts(channelId: string, posts: RawPost[]): Promise<void> {
    const order = posts.map(({id}) => id);
    const serverUrl = await getActiveServerUrl();
    orThrow(await storePostsForChannel(serverUrl, channelId, {posts, order, actionType: POSTS.RECEIVED_IN_CHANNEL}));
  },

  /** Leaves the data as a newer version of the app would. */
  async raiseDataVersion(): Promise<void> {
    const {database} = getServerDatabaseAndOperator(await getActiveServerUrl());
    await database.run(sql`PRAGMA user_version = 1000`);
  },

  openDriver,
  deleteDatabase,

  /** The oldest line first. */
  async logs(): Promise<string> {
    const texts = await Promise.all((await logFile.paths()).map((path) => files.readText(path)));
    return texts.reverse().join('');
  },
};

/** Resolves once the launch has left the root route for its first screen. */
export async function exposeTestApp(): Promise<void> {
  await whenShown((screens) => screens.some((screen) => screen.startsWith('(')));
  Object.assign(globalThis, {testApp});
}

async function listedPosts(channelId: string) {
  const {database} = getServerDatabaseAndOperator(await getActiveServerUrl());
  return queryShownPosts(database, channelId, {anchor: Date.now(), depth: 10_000}).fetch();
}

function whenShown(test: (screens: string[]) => boolean) {
  return firstValueFrom(NavigationStore.state$.pipe(filter(({screenStack}) => test(screenStack))));
}
