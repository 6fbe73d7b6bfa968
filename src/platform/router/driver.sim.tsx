import {useMemo, useState} from 'react';

import {createFact, createSignal, useSignal} from '@/platform/signal';

import type {NavigationRoot, NavigationState, OwnRoute, RouterDriver, RouterPort, ScreenOptions, Target} from '.';

type Move = {kind: 'push' | 'replace' | 'back' | 'dismissTo' | 'dismissAll'; above?: Target} & Partial<Target>;

const state = createFact<NavigationState | undefined>('navigation state', undefined);
const params = createFact<Record<string, string | undefined>>('route parameters', {});
const beforeRemove = createSignal('before remove');
let moves: Move[] = [];
let options: ScreenOptions = {};

function canGoBack(navigator = state.get()): boolean {
  if (!navigator) {
    return false;
  }
  const {type, routes, index = 0} = navigator;
  const inner = routes[index].state;
  return (type !== 'tab' && routes.length > 1) || (inner !== undefined && canGoBack(inner));
}

// This router records where the app wants to go. Where the app is, the test says with `setState`.
const router: RouterPort = {
  push: (to) => moves.push({kind: 'push', ...to}),
  replace: (to, above) => moves.push({kind: 'replace', ...to, ...(above && {above})}),
  back: () => moves.push({kind: 'back'}),
  dismissTo: (to) => moves.push({kind: 'dismissTo', ...to}),
  dismissAll: () => moves.push({kind: 'dismissAll'}),
  canGoBack,
  canDismiss: canGoBack,
  setParams: (changes) => params.set({...params.get(), ...changes}),
};

const root: NavigationRoot = {isReady: () => true, getRootState: state.get, onState: state.onChange};

const ownRoute: Omit<OwnRoute, 'name' | 'isOnTop'> = {
  setOptions(changes) {
    options = {...options, ...changes};
  },
  clearParams: (...names) => router.setParams(Object.fromEntries(names.map((name) => [name, undefined]))),
  canGoBack,
  onBeforeRemove: beforeRemove.on,
};

/**
 * A view belongs to the route that was on top when it was first drawn. If there was none, it counts as the screen on
 * top.
 */
function useOwnRoute(): OwnRoute {
  const [own] = useState(routeOnTop);
  return useMemo(
    () => ({...ownRoute, name: own?.name ?? 'simulated', isOnTop: () => !own || routeOnTop()?.key === own.key}),
    [own],
  );
}

function useIsOnTop() {
  const route = useOwnRoute();
  return useSignal(state.onChange, () => route.isOnTop());
}

function routeOnTop({routes, index = 0} = state.get() ?? {routes: []}): NavigationState['routes'][number] | undefined {
  const route = routes.at(index);
  return route?.state ? routeOnTop(route.state) : route;
}

function useRawParams() {
  const texts = Object.entries(useSignal(params.onChange, params.get));
  return Object.fromEntries(texts.map(([name, text]) => [name, text?.replaceAll('%25', '%')]));
}

export const driver: RouterDriver = {
  RouterRoot: () => null,
  screensSlide: true,
  useRouterPort: () => ({router, root}),
  useOwnRoute,
  useIsOnTop,
  useRawParams,
  usePageTitle: () => {},
  usePageCount: () => {},
  layBeside: () => undefined,
};

export const control = {
  port: {router, root},
  moves: () => moves,
  options: () => options,
  setState: state.set,
  /** One stack of these screens, the last on top. */
  setStack(...names: string[]) {
    state.set({type: 'stack', index: names.length - 1, routes: names.map((name) => ({name, key: `${name}-key`}))});
  },
  setParams: params.set,
  /** The screen under test leaves its stack. */
  leave: () => beforeRemove.emit(),
  reset() {
    state.set(undefined);
    params.set({});
    moves = [];
    options = {};
  },
};
