import {useLayoutEffect} from 'react';

import {Header} from '@/components/header/header';
import {navigateBack} from '@/managers/navigation/navigate';
import {type ScreenOptions, useOwnRoute} from '@/platform/router';

type NavigationHeader = Pick<ScreenOptions, 'gestureEnabled' | 'animation'> & {
  /** When there is a route to go back to. Without one there is no header. */
  showWhenPushed?: boolean;
  headerOptions?: ScreenOptions;
};

/** Gives the screen the router's own header. */
export function useNavigationHeader({
  showWhenPushed = false,
  headerOptions,
  gestureEnabled,
  animation,
}: NavigationHeader): void {
  const route = useOwnRoute();
  useLayoutEffect(() => {
    const headerShown = showWhenPushed && route.canGoBack();
    route.setOptions({
      headerShown,
      ...(headerShown && headerOptions),
      ...(gestureEnabled !== undefined && {gestureEnabled}),
      ...(animation && {animation}),
    });
  }, [route, showWhenPushed, headerOptions, gestureEnabled, animation]);
}

/** Gives the screen the app's `Header`, with what the screen has set as `headerRight`. */
export function useAppNavigationHeader(title: string): void {
  const route = useOwnRoute();
  useLayoutEffect(() => {
    const canGoBack = route.canGoBack();
    route.setOptions({
      headerShown: true,
      presentation: 'card',
      header: ({options}) => (
        <Header
          title={title}
          showBackButton={canGoBack}
          onBackPress={navigateBack}
          rightComponent={options.headerRight?.({canGoBack})}
        />
      ),
    });
  }, [route, title]);
}
