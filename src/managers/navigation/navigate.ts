import {find, type Subscription, takeWhile} from 'rxjs';

import {Navigation} from '@/constants/navigation';
import {type HomeTab, type PaneScreen, type ScreenName, Screens} from '@/constants/screens';
import {device} from '@/platform/device';
import {events} from '@/platform/events';
import {type RouterPort, screensSlide} from '@/platform/router';
import {logError} from '@/utils/log';
import {delay} from '@/utils/promises';
import {declareSlot} from '@/utils/slot';

import {opensWithHome} from './above_home';
import {propsToParams} from './params';
import {getRouterPath} from './paths';
import type {Opening, PropsOf} from './screen_props';
import {NavigationStore} from './store';

/** About as long as a screen takes to slide away. In a browser none slides: the router has moved by the next task. */
export const TRANSITION_MS = screensSlide ? 250 : 0;

/** Filled by the root layout. Until then there is nowhere to go, and the helpers do nothing. */
export const router = declareSlot('router', (): RouterPort | undefined => undefined);

let openingBeneath: Subscription | undefined;

/** A sign-in screen opens as a modal when its props hold `isModal`. */
export function navigateToScreen<Screen extends ScreenName>(
  screen: Screen,
  ...propsAndOptions: [...Opening<Screen>, options?: {replace?: boolean}]
): void;
export function navigateToScreen(screen: ScreenName, props?: object, {replace = false} = {}): void {
  open('navigateToScreen', getRouterPath(screen, props), props, replace ? 'replace' : 'push');
}

export function navigateToScreenWithBaseRoute<Screen extends ScreenName>(
  baseRoute: string,
  screen: Screen,
  ...[props]: Opening<Screen>
): void {
  open('navigateToScreenWithBaseRoute', `${baseRoute}/${screen}`, props, 'push');
}

export function navigateToSettingsScreen<Screen extends ScreenName>(screen: Screen, ...props: Opening<Screen>): void {
  navigateToScreenWithBaseRoute(getRouterPath(Screens.SETTINGS), screen, ...props);
}

export function navigateToChannelInfoScreen<Screen extends ScreenName>(
  screen: Screen,
  ...props: Opening<Screen>
): void {
  navigateToScreenWithBaseRoute(getRouterPath(Screens.CHANNEL_INFO), screen, ...props);
}

/** Changes props of the route on top, which must belong to `Screen`. A prop without a value is cleared. */
export function updateParams<Screen extends ScreenName>(props: Partial<PropsOf<Screen>>): void {
  const params = propsToParams(props);
  router()?.setParams(Object.fromEntries(Object.keys(props).map((name) => [name, params[name]])));
}

export async function navigateBack(): Promise<void> {
  const port = router();
  if (port?.canGoBack()) {
    port.back();
    await delay(TRANSITION_MS);
  }
}

/** Back to the channel list. */
export async function navigateToRoot(): Promise<void> {
  const closesSomething = router()?.canDismiss();
  dismissToChannelList();
  if (closesSomething) {
    await delay(TRANSITION_MS);
  }
}

/** Back to the first screen of the uppermost stack that has more than one. */
export async function dismissToStackRoot(): Promise<void> {
  const port = router();
  if (port?.canDismiss()) {
    port.dismissAll();
    await delay(TRANSITION_MS);
  }
}

/** Back to the screen where it is open already; else it opens right above the channel list. */
export async function dismissAllRoutesAndPopToScreen<Screen extends ScreenName>(
  screen: Screen,
  ...props: Opening<Screen>
): Promise<void> {
  const port = router();
  try {
    if (port && NavigationStore.isScreenInStack(screen)) {
      port.dismissTo(targetOf(screen, props[0]));
      await delay(TRANSITION_MS);
    } else if (screensSlide || !port?.canDismiss()) {
      await navigateToRoot();
      navigateToScreen(screen, ...props);
    } else {
      // Both steps happen at once. Otherwise the channel list would flash between the two screens.
      dismissToChannelList();
      navigateToScreen(screen, ...props);
      await NavigationStore.waitUntilScreenIsTop(screen);
    }
  } catch (error) {
    logError('dismissAllRoutesAndPopToScreen: the router navigation failed', error);
  }
}

export function navigateToHomeTab<Tab extends HomeTab>(tab: Tab, ...[params]: Opening<Tab>): void {
  events.emit(Navigation.NAVIGATE_TO_TAB, {screen: tab, params});
}

/** Shows the screen beside the channel list on a tablet, and above it on a phone. */
export async function showInHome<Screen extends PaneScreen>(screen: Screen, ...props: Opening<Screen>): Promise<void> {
  if (!device.isTablet()) {
    if (!opensWithHome(targetOf(screen, props[0]))) {
      await NavigationStore.waitUntilScreenHasLoaded(Screens.HOME);
      await dismissAllRoutesAndPopToScreen(screen, ...props);
    }
    return;
  }
  events.emit(Navigation.NAVIGATION_HOME, screen, props[0]);
}

/** Waits for the home, so that the user can go back to it. */
export async function openAboveHome<Screen extends ScreenName>(
  screen: Screen,
  ...props: Opening<Screen>
): Promise<void> {
  if (!opensWithHome(targetOf(screen, props[0]))) {
    await NavigationStore.waitUntilScreenHasLoaded(Screens.HOME);
    navigateToScreen(screen, ...props);
  }
}

/** Opens a phone's screen directly above the channel list, or once the screens that lie there have closed. */
export function openAboveChannelList(screen: PaneScreen, props?: object): void {
  openingBeneath?.unsubscribe();
  openingBeneath = NavigationStore.state$
    .pipe(
      takeWhile(({screenStack}) => screenStack.includes(Screens.CHANNEL_LIST) && !screenStack.includes(screen)),
      find(({screenStack}) => screenStack.at(-1) === Screens.CHANNEL_LIST),
    )
    .subscribe(
      (uncovered) =>
        uncovered && !device.isTablet() && open('openAboveChannelList', getRouterPath(screen), props, 'push'),
    );
}

/** Whether `openAboveChannelList` waits for something to close. */
export const isOpeningBeneath = (): boolean => openingBeneath?.closed === false;

function targetOf(screen: ScreenName, props?: object) {
  return {pathname: getRouterPath(screen), params: propsToParams(props)};
}

function dismissToChannelList() {
  openingBeneath?.unsubscribe();
  router()?.dismissTo(targetOf(Screens.CHANNEL_LIST));
}

function open(caller: string, pathname: string, props: object | undefined, way: 'push' | 'replace') {
  try {
    router()?.[way]({pathname, params: propsToParams(props)});
  } catch (error) {
    logError(`${caller}: the router navigation failed`, error);
  }
}
