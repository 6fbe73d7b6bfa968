import {distinctUntilChanged, map} from 'rxjs';

import {CLOSED_FROM_HOME, type ScreenName, Screens, SCREENS_AS_BOTTOM_SHEET} from '@/constants/screens';
import {device} from '@/platform/device';
import {type NavigationState, useIsOnTop, useOwnRoute} from '@/platform/router';
import {unique} from '@/utils/lists';
import {select} from '@/utils/select';
import {createStore} from '@/utils/store';
import {waitForValue} from '@/utils/wait_for_value';

const LONGEST_WAIT_MS = 1000;

/** The names of all open routes, from the bottom to the top. A name can come twice: one thread can lie on another. */
const routes = createStore<readonly string[]>([]);

/** Tells code outside the screens what is open. */
class NavigationStoreSingleton {
  private tosOpen = false;
  private followedLink = '';

  readonly state$ = routes.observe().pipe(
    map((names) => ({screenStack: listed(names)})),
    distinctUntilChanged((one, other) => one.screenStack.join() === other.screenStack.join()),
  );

  readonly currentScreen$ = select(routes.observe(), visibleIn);

  /** See `getFocusedScreen`. Also tells when another screen of the same name is on top. */
  readonly focusedScreen$ = routes.observe().pipe(map(focusedIn));

  /** The name of the screen on top. For all screens that sign in to another server, `getVisibleScreen` gives "(add". */
  getFocusedScreen(): string | undefined {
    return focusedIn(routes.get());
  }

  /** Changes whenever a screen opens or closes, and is the same again when the user has come back. */
  getPlace(): string {
    return routes.get().join();
  }

  /** Like `getPlace`, but no sheet changes it. */
  getPage(): string {
    return withoutSheets(routes.get()).join();
  }

  isSheetOpen(): boolean {
    return this.getPage() !== this.getPlace();
  }

  getVisibleScreen(): string | undefined {
    return visibleIn(routes.get());
  }

  /** From the bottom to the top, with the groups among them. Each name comes only once, at its first place. */
  getScreensInStack(): string[] {
    return listed(routes.get());
  }

  isScreenInStack(screen: string): boolean {
    return this.getScreensInStack().includes(screen);
  }

  isModalOpen(): boolean {
    return this.isScreenInStack('(modals)');
  }

  isToSOpen(): boolean {
    return this.tosOpen;
  }

  setToSOpen(isOpen: boolean): void {
    this.tosOpen = isOpen;
  }

  /** Whether the link that started the app is still to be followed. The home asks again after each change of server. */
  takeLaunchLink(url: string): boolean {
    const isNew = url !== this.followedLink;
    this.followedLink = url;
    return isNew;
  }

  /** For a new start in the same process, which Android may keep. */
  reset(): void {
    this.tosOpen = false;
    this.followedLink = '';
    this.forgetScreens();
  }

  /** Forgets all open screens, until the router tells them again. */
  forgetScreens(): void {
    routes.set([]);
  }

  updateFromNavigationState(state?: NavigationState): void {
    if (!state) {
      return;
    }
    const names = routeNamesIn(state);
    if (names.join() !== this.getPlace()) {
      routes.set(names);
    }
  }

  waitUntilScreenHasLoaded(screen: string): Promise<void> {
    return waitForValue(this.state$, ({screenStack}) => screenStack.includes(screen), LONGEST_WAIT_MS);
  }

  waitUntilScreenIsTop(screen: string): Promise<void> {
    return waitForValue(this.currentScreen$, (top) => top === screen, LONGEST_WAIT_MS);
  }

  waitUntilScreenIsRemoved(screen: string): Promise<void> {
    return waitForValue(this.state$, ({screenStack}) => !screenStack.includes(screen), LONGEST_WAIT_MS);
  }

  waitUntilSheetsAreClosed(): Promise<void> {
    return waitForValue(routes.observe(), () => !this.isSheetOpen(), LONGEST_WAIT_MS);
  }
}

export const NavigationStore = new NavigationStoreSingleton();

export const useCurrentScreen = () => routes.useValue(visibleIn);

export const useFocusedScreen = () => routes.useValue(focusedIn);

/**
 * Whether the view's own screen is on top. Of two that bear the same name, only the upper one is. `screen` is the
 * view's, which on a tablet can be a pane of the home: that is never on top itself.
 */
export function useIsScreenOnTop(screen: ScreenName): boolean {
  const isOwnOnTop = useIsOnTop();
  return useFocusedScreen() === screen && isOwnOnTop;
}

/**
 * For what is sent to a screen by its name: gives a function that tells whether the view's own screen is meant. Of two
 * threads that is the upper one. A channel can also be in use beside a thread.
 */
export function useIsMeant(screen: ScreenName): (name: ScreenName) => boolean {
  const route = useOwnRoute();
  return (name) => name === screen && (screen === Screens.CHANNEL || route.isOnTop());
}

/** Whether the screen is open, on top or beneath others. */
export const useIsOpen = (screen: ScreenName) => routes.useValue((names) => listed(names).includes(screen));

/** The screen on top, or the one beneath an open sheet. */
export const usePageOnTop = () => routes.useValue((names) => visibleIn(withoutSheets(names)));

/** Whether the open channel is visible. On a wide screen it stays so beside a thread and similar screens. */
export function isChannelInSight(page = NavigationStore.getVisibleScreen()): boolean {
  return device.isDesk() && CLOSED_FROM_HOME.has(page)
    ? NavigationStore.isScreenInStack(Screens.CHANNEL_LIST)
    : page === (device.isTablet() ? Screens.CHANNEL_LIST : Screens.CHANNEL);
}

/** All routes of a stack, but only the selected one of several tabs. */
function routeNamesIn({type, routes, index = 0}: NavigationState): string[] {
  const shown = type === 'tab' ? [routes[index]] : routes;
  return shown.flatMap(({name, state}) => [name, ...(state ? routeNamesIn(state) : [])]);
}

function withoutSheets(names: readonly string[]): readonly string[] {
  return names.slice(0, names.findLastIndex((name) => !SCREENS_AS_BOTTOM_SHEET.has(name)) + 1);
}

function listed(names: readonly string[]): string[] {
  return unique(names.map(listedName));
}

function listedName(routeName: string): string {
  return screenOf(routeName.split('-')[0]);
}

function visibleIn(names: readonly string[]): string | undefined {
  const top = names.at(-1);
  return top === undefined ? undefined : listedName(top);
}

function focusedIn(names: readonly string[]): string | undefined {
  const top = names.at(-1);
  return top === undefined ? undefined : screenOf(top);
}

/** "(settings)/about" is the screen "about", and "(settings)/index" the screen "(settings)". */
function screenOf(routeName: string): string {
  return routeName.replace(/\/index$/, '').replace(/.*\//, '');
}
