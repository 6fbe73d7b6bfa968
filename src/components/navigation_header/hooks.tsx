import {useLayoutEffect} from 'react';

import {Header} from '@/components/header/header';
import {navigateBack} from '@/managers/navigation/navigate';
import {type ScreenOptions, useOwnRoute} from '@/platform/router';

type NavigationHeader = Pick<ScreenOptions, 'presentation' | 'gestureEnabled' | 'animation'> & {
  showWhenPushed?: boolean;
  /** Shows the header even if there is no route to go back to. */
  showWhenRoot?: boolean;
  headerOptions?: ScreenOptions;
};

/** Shows the router's own header on the screen. */
export function useNavigationHeader({
  showWhenPushed = false,
  showWhenRoot = false,
  headerOptions,
  presentation,
  gestureEnabled,
  animation,
}: NavigationHeader): void {
  const route = useOwnRoute();
  useLayoutEffect(() => {
    const headerShown = route.canGoBack() ? showWhenPushed : showWhenRoot;
    route.setOptions({
      headerShown,
      ...(headerShown && headerOptions),
      ...(presentation && {presentation}),
      ...(gestureEnabled !== undefined && {gestureEnabled}),
      ...(animation && {animation}),
    });
  }, [route, showWhenPushed, showWhenRoot, headerOptions, presentation, gestureEnabled, animation]);
}

/** Shows the app's `Header` on the screen, including what the screen has set as `headerRight`. */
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
