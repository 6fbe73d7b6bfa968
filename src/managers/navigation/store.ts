import {distinctUntilChanged, map} from 'rxjs';

import {CLOSED_FROM_HOME, type ScreenName, Screens} from '@/constants/screens';
import {device} from '@/platform/device';
import type {NavigationState} from '@/platform/router';
import {unique} from '@/utils/lists';
import {createStore} from '@/utils/store';
import {waitForValue} from '@/utils/wait_for_value';

const LONGEST_WAIT_MS = 1000;

const stack = createStore<{screenStack: string[]}>({screenStack: []});
const focused = createStore<string | undefined>(undefined);

/** Tells code outside the screens what is open. */
class NavigationStoreSingleton {
  private tosOpen = false;
  private followedLink = '';

  readonly state$ = stack.observe();

  readonly currentScreen$ = this.state$.pipe(
    map(({screenStack}) => screenStack.at(-1)),
    distinctUntilChanged(),
  );

  /** See `getFocusedScreen`. */
  readonly focusedScreen$ = focused.observe().pipe(distinctUntilChanged());

  /**
   * The name of the route on top. The list of screens cannot tell: it contains each name only once, at its first place,
   * and all screens for signing in to another server as "(add".
   */
  getFocusedScreen(): string | undefined {
    return focused.get();
  }

  getVisibleScreen(): string | undefined {
    return this.getScreensInStack().at(-1);
  }

  /** From the bottom to the top, with the groups among them. */
  getScreensInStack(): string[] {
    return stack.get().screenStack;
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

  /** Whether the link that started the app still has to be followed. The home asks again after each change of server. */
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

  /** Until the router tells them again. */
  forgetScreens(): void {
    focused.set(undefined);
    stack.set({screenStack: []});
  }

  updateFromNavigationState(state?: NavigationState): void {
    if (!state) {
      return;
    }
    const routeNames = routeNamesIn(state);
    const screenStack = unique(routeNames.map((name) => screenOf(name.split('-')[0])));
    focused.set(routeNames.map(screenOf).at(-1));
    if (screenStack.join() !== this.getScreensInStack().join()) {
      stack.set({screenStack});
    }
  }

  waitUntilScreenHasLoaded(screen: string): Promise<void> {
    return this.waitUntil((screens) => screens.includes(screen));
  }

  waitUntilScreenIsTop(screen: string): Promise<void> {
    return this.waitUntil((screens) => screens.at(-1) === screen);
  }

  waitUntilScreenIsRemoved(screen: string): Promise<void> {
    return this.waitUntil((screens) => !screens.includes(screen));
  }

  private waitUntil(test: (screens: string[]) => boolean) {
    return waitForValue(this.state$, ({screenStack}) => test(screenStack), LONGEST_WAIT_MS);
  }
}

export const NavigationStore = new NavigationStoreSingleton();

export function useCurrentScreen(): string | undefined {
  return stack.useValue().screenStack.at(-1);
}

export const useFocusedScreen = focused.useValue;

/** Whether the screen is open, on top or beneath others. */
export function useIsOpen(screen: ScreenName): boolean {
  return stack.useValue().screenStack.includes(screen);
}

/** The screen on top, or the one beneath an open sheet. */
export function usePageOnTop(): string | undefined {
  const {screenStack} = stack.useValue();
  const sheet = screenStack.indexOf(Screens.BOTTOM_SHEET);
  return sheet === -1 ? screenStack.at(-1) : screenStack[sheet - 1];
}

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

/** "(settings)/about" is the screen "about", and "(settings)/index" the screen "(settings)". */
function screenOf(routeName: string): string {
  return routeName.replace(/\/index$/, '').replace(/.*\//, '');
}
