// The handle by which a journey drives the page. Only a test build has it.

import {firstValueFrom, filter} from 'rxjs';

import {orThrow} from '@/actions/frame';
import {storeGlobal} from '@/actions/local/global';
import {switchToChannelById} from '@/actions/remote/channel_switch';
import {fetchConfigAndLicense} from '@/actions/remote/config';
import {doPing} from '@/actions/remote/ping';
import {login} from '@/actions/remote/sign_in';
import {Launch} from '@/constants/launch';
import {type ScreenName, Screens} from '@/constants/screens';
import {Tutorial} from '@/constants/tutorial';
import {getActiveServerUrl} from '@/database/queries/servers';
import {determineRouteFromLaunchProps, openLaunchRoute} from '@/managers/launch/route';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';
import {files} from '@/platform/files';
import {logFile} from '@/platform/logs';

export const testApp = {
  /** Resolves when home is shown, or the team selection for a user without a team. */
  async signIn(serverUrl: string, username: string, password: string): Promise<void> {
    orThrow(await doPing(serverUrl, false));
    const {config} = orThrow(await fetchConfigAndLicense(serverUrl, true));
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

  open(screen: ScreenName, props?: object): void {
    navigateToScreen(screen, props);
  },

  async openChannel(channelId: string): Promise<void> {
    orThrow(await switchToChannelById(await getActiveServerUrl(), channelId));
  },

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

function whenShown(test: (screens: string[]) => boolean) {
  return firstValueFrom(NavigationStore.state$.pipe(filter(({screenStack}) => test(screenStack))));
}
