import {
  router,
  useIsFocused,
  useLocalSearchParams,
  useNavigation,
  useNavigationContainerRef,
  useRoute,
} from 'expo-router';
import {routingQueue} from 'expo-router/build/global-state/routingQueue';
import {useMemo} from 'react';

import {DEFAULT_HEADER_HEIGHT, TABLET_HEADER_HEIGHT} from '@/constants/view';

import type {NavigationRoot, NavigationState, OwnRoute, RouterDriver, RouterPort, ScreenOptions, Target} from '.';
import {device} from '../device';
import {dropSecondPress} from '../focus/double_presses';

type Container = ReturnType<typeof useNavigationContainerRef>;

export const hooks: Omit<RouterDriver, 'RouterRoot' | 'screensSlide' | 'usePageTitle' | 'usePageCount' | 'layBeside'> =
  {
    useRouterPort,
    useOwnRoute,
    useIsOnTop: useIsFocused,
    useRawParams: useLocalSearchParams,
  };

function useRouterPort() {
  const container = useNavigationContainerRef();
  return useMemo(() => ({router: portOf(container), root: rootOf(container)}), [container]);
}

function useOwnRoute(): OwnRoute {
  const navigation = useNavigation();
  const {key, name} = useRoute();
  return useMemo(
    () => ({
      name,
      setOptions: (options) => navigation.setOptions({...options, ...browserHeader(options)}),
      clearParams: (...names) => {
        const params = Object.fromEntries(names.map((param) => [param, undefined]));
        navigation.dispatch({type: 'SET_PARAMS', payload: {params}, source: key});
      },
      isOnTop: () => navigation.isFocused(),
      canGoBack: () => navigation.canGoBack(),
      onBeforeRemove: (listener) => ({remove: navigation.addListener('beforeRemove', () => listener())}),
    }),
    [navigation, key, name],
  );
}

/**
 * Options that a phone's header ignores, since it lays itself out. The browser's is made to match the app's own: as
 * high, with the title at the same place after a cross as after an arrow, and cut before it touches the button at the
 * right.
 */
function browserHeader({headerLeft, headerStyle}: ScreenOptions) {
  const height = device.isTablet() ? TABLET_HEADER_HEIGHT : DEFAULT_HEADER_HEIGHT;
  return {
    headerTitleContainerStyle: {flexShrink: 1},
    headerRightContainerStyle: {flexBasis: 'auto', flexShrink: 0, paddingStart: 12, paddingEnd: 16},
    ...(headerLeft && {headerLeftContainerStyle: {width: 52, paddingStart: 9}}),
    ...(headerStyle && {headerStyle: [headerStyle, {height}]}),
  };
}

function portOf(container: Container): RouterPort {
  return {
    push: moving((to: Target) => push(container, to)),
    replace: moving((to: Target, above?: Target) => replace(container, to, above)),
    back: moving(() => router.back()),
    dismissTo: moving((to: Target) => dismissTo(container, to)),
    // Not `moving`, which would drop the second half of a double press: this also follows a press beside the page,
    // where a double click has to select a word.
    dismissAll: () => router.dismissAll(),
    canGoBack: () => router.canGoBack(),
    canDismiss: () => router.canDismiss(),
    setParams: (params) => router.setParams(params),
  };
}

/**
 * Makes the move, and drops the second half of a double press from now on: on a busy device, that comes before the
 * move.
 */
function moving<Args extends unknown[]>(move: (...args: Args) => void) {
  return (...args: Args) => {
    dropSecondPress();
    move(...args);
  };
}

function rootOf(container: Container): NavigationRoot {
  return {
    isReady: () => container.isReady(),
    getRootState: () => rootStack(container),
    onState: (listener) => ({remove: container.addListener('state', () => listener(rootStack(container)))}),
  };
}

/** The router puts a route of its own around the app's root stack. */
function rootStack(container: Container): NavigationState | undefined {
  return container.isReady() ? container.getRootState().routes[0].state : undefined;
}

/**
 * The router's own `push` compares the address with those of all routes, which a press on a channel would wait for.
 * A neighbour of the screen on top needs no address.
 */
function push(container: Container, to: Target) {
  const [, group, ...names] = to.pathname.split('/');
  const name = names.join('/');
  const uppermost = rootStack(container)?.routes.at(-1);
  if (uppermost?.name === group && uppermost.state?.routeNames?.includes(name)) {
    routingQueue.add({type: 'PUSH', target: uppermost.state.key, payload: {name, params: to.params}});
  } else {
    router.push(to);
  }
}

/** The router's own `replace` changes the uppermost route only, and would lay a second home over the first. */
function replace(container: Container, to: Target, above?: Target) {
  const [, group, name] = to.pathname.split('/');
  const stack = rootStack(container);
  const uppermost = stack?.routes.at(-1);
  if (above || !stack?.type) {
    replaceAll(container, above ? [to, above] : [to]);
  } else if (uppermost?.name !== group) {
    keepLowest(container, stack, 1);
    dismissTo(container, to);
  } else if (uppermost.state?.routes.slice(0, -1).some((route) => route.name === name)) {
    dismissTo(container, to);
  } else {
    router.replace(to);
  }
}

/**
 * The router's own moves would draw one route after the other, and the whole app with each. They also need the root
 * stack to be drawn, which at a start it is not.
 */
function replaceAll(container: Container, targets: Target[]) {
  const paths = targets.map(({pathname, params}) => ({names: pathname.split('/').slice(1), params}));
  const outer = container.getRootState();
  const routes = [{...outer.routes[0], state: stateOf(paths)}];
  container.dispatch({type: 'RESET', payload: {...outer, routes}, target: outer.key});
}

function stateOf(paths: {names: string[]; params: Target['params']}[]): NavigationState {
  const routes = [...new Set(paths.map(({names}) => names[0]))].map((name) => {
    const within = paths.filter(({names}) => names[0] === name);
    const inner = within
      .filter(({names}) => names.length > 1)
      .map(({names, params}) => ({names: names.slice(1), params}));
    return inner.length > 0 ? {name, state: stateOf(inner)} : {name, params: within[0].params};
  });
  return {routes, index: routes.length - 1};
}

/**
 * Closes all that lies above the wanted route. The router's own `dismissTo` works in one stack: from a modal it opens a
 * second screen, and it leaves tabs alone.
 */
function dismissTo(container: Container, to: Target) {
  const [, group, name, tab] = to.pathname.split('/');
  const groups = rootStack(container)?.routes ?? [];
  // Two threads can lie in one group, and what opens from a modal lies in a second group of the same name.
  const open = groups.flatMap(({name: outer, state}, place) =>
    outer === group && state
      ? state.routes.map((route, index) => ({place, state, index, route})).filter(({route}) => route.name === name)
      : [],
  );
  const target = open.findLast(({route}) => hasIds(route, to.params)) ?? open.at(-1);
  const place = target?.place ?? groups.findIndex((route) => route.name === group);
  if (place >= 0) {
    keepLowest(container, rootStack(container), place + 1);
  }
  const shown = groups[place]?.state?.routes.at(-1);
  if (shown?.name === name && shown?.state?.type === 'tab') {
    const {routes, index = 0} = shown.state;
    // Every move draws all navigators again, also one to where the app is.
    if (routes[index].name !== tab || Object.keys(to.params).length > 0) {
      router.navigate(to);
    }
    return;
  }
  if (target !== open.at(-1)) {
    keepLowest(container, target?.state, (target?.index ?? 0) + 1);
  }
  router.dismissTo(to);
}

/** Whether the route shows the wanted thing. Other parameters, such as a channel's name, may have changed since. */
function hasIds({params = {}}: NavigationState['routes'][number], wanted: Target['params']) {
  return Object.entries(wanted).every(([name, value]) => !name.endsWith('Id') || Reflect.get(params, name) === value);
}

/** Closes, at once, all but the lowest `count` routes of the stack. */
function keepLowest(container: Container, stack: NavigationState | undefined, count: number) {
  if (stack && stack.routes.length > count) {
    container.dispatch({type: 'POP', payload: {count: stack.routes.length - count}, target: stack.key});
  }
}
