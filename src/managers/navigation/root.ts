import {useLayoutEffect} from 'react';

import {type NavigationRoot, type RouterPort, useRouterPort} from '@/platform/router';
import type {Subscription} from '@/platform/types';
import {useBackKey} from '@/utils/hooks/use_back_key';

import {router} from './navigate';
import {NavigationStore} from './store';

/** For the root layout: joins the navigation helpers and their store to the router. */
export function useNavigationRoot(): void {
  const port = useRouterPort();

  useLayoutEffect(() => {
    const connection = connectRouter(port);
    return () => connection.remove();
  }, [port]);

  // Registered before the handlers of all screens, so asked last. In a browser, the router does not go back by itself.
  useBackKey(() => {
    const canGoBack = port.router.canGoBack();
    if (canGoBack) {
      port.router.back();
    }
    return canGoBack;
  });
}

export function connectRouter({router: port, root}: {router: RouterPort; root: NavigationRoot}): Subscription {
  router.fill(() => (root.isReady() ? port : undefined));
  NavigationStore.updateFromNavigationState(root.getRootState());
  const subscription = root.onState((state) => NavigationStore.updateFromNavigationState(state));
  return {
    remove() {
      subscription.remove();
      router.fill(() => undefined);
    },
  };
}
