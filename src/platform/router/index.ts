import type {NativeStackNavigationOptions} from 'expo-router';
import {type ComponentType, useMemo} from 'react';
import type {View} from 'react-native';

import type {Subscription} from '@/platform/types';

import {driver} from './driver';

export type Target = {pathname: string; params: Record<string, string>};

/** The router for code outside React. Its moves take effect with the next drawing, `setParams` at once. */
export interface RouterPort {
  push(to: Target): void;
  /** Closes everything and opens a route of another group. `above` opens on top of it in the same move. */
  replace(to: Target, above?: Target): void;
  back(): void;
  /**
   * Closes all that lies above the route, in whatever group, and gives it these parameters. Of several with its name it
   * is the one that has the same ids, or else the uppermost.
   */
  dismissTo(to: Target): void;
  dismissAll(): void;
  canGoBack(): boolean;
  canDismiss(): boolean;
  setParams(params: Record<string, string | undefined>): void;
}

/** A navigator that has not been drawn yet has neither a type nor keys, and does not know its routes' names. */
export type NavigationState = {
  key?: string;
  type?: string;
  routeNames?: string[];
  index?: number;
  routes: {key?: string; name: string; params?: object; state?: NavigationState}[];
};

export interface NavigationRoot {
  isReady(): boolean;
  getRootState(): NavigationState | undefined;
  onState(listener: (state?: NavigationState) => void): Subscription;
}

export type ScreenOptions = NativeStackNavigationOptions;

/** The route that a component is drawn in. */
export interface OwnRoute {
  /** Its file's path below the layout, as "(settings)/about". */
  name: string;
  setOptions(options: ScreenOptions): void;
  /** Clears parameters of this route, also while another one lies above it. */
  clearParams(...names: string[]): void;
  /** Also false once the route has been left, even if another one of its kind is open. */
  isOnTop(): boolean;
  /** Whether there is a route beneath it, in its stack or in one around that. */
  canGoBack(): boolean;
  /** Runs when the route is removed by its header, by the back key, by `dismissAll` or together with its group. */
  onBeforeRemove(listener: () => void): Subscription;
}

export interface RouterDriver {
  RouterRoot: ComponentType;
  /** Whether screens take their time to come and go. A browser's change at once. */
  screensSlide: boolean;
  useRouterPort: () => {router: RouterPort; root: NavigationRoot};
  useOwnRoute: () => OwnRoute;
  /** The same as the own route's `isOnTop`, drawn again when that changes. */
  useIsOnTop: () => boolean;
  useRawParams: () => Record<string, unknown>;
  /** Sets the title of a browser's page, also for screen readers, while the own route is on top. A sheet keeps it. */
  usePageTitle: (title: string | undefined) => void;
  /** Shows in a browser how many things wait for the user, in front of the page's title. */
  usePageCount: (count: number) => void;
  /**
   * On a wide screen, shows the stacked screen that contains the view beside the lowest one, which becomes narrower.
   * Reports presses on the lowest one, which still do their own work. Gives a function that ends this.
   */
  layBeside: (view: View | null, onPressBeneath: () => void) => (() => void) | undefined;
}

export const {RouterRoot, screensSlide, useRouterPort, useOwnRoute, useIsOnTop, usePageTitle, usePageCount, layBeside} =
  driver;

/** The same object until one of its texts changes. */
export function useRouteParams(): Record<string, string> {
  const texts = JSON.stringify(Object.entries(driver.useRawParams()).filter(([, value]) => typeof value === 'string'));
  return useMemo(() => Object.fromEntries(JSON.parse(texts)), [texts]);
}

/** JSON text that survives the router, which decodes each parameter once more when it is read. */
export function encodeParam(value: unknown): string {
  return JSON.stringify(value).replaceAll('%', '%25');
}
