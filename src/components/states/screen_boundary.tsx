import {type ReactNode, useEffect, useLayoutEffect} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {removeLastViewedChannelIdAndServer, removeLastViewedThreadIdAndServer} from '@/actions/local/global';
import {HeaderActionProvider} from '@/components/header/header_action';
import {AlertSvgComponent} from '@/components/illustrations/alert';
import {Screens, SCREENS_AS_BOTTOM_SHEET} from '@/constants/screens';
import {navigateBack} from '@/managers/navigation/navigate';
import {sayPage} from '@/platform/focus';
import {useOwnRoute} from '@/platform/router';
import {useTheme} from '@/theme/provider';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';

import {EmptyView} from './empty_view';
import {ErrorBoundary} from './error_boundary';

/** A route that only holds other screens has no title of its own. */
const ROUTE_GROUP = /^\(\w+\)$/;
/** On these screens a field or sheet gets the focus, and a screen reader says its name instead of the title. */
const NAMED_BY_FOCUS: ReadonlySet<string> = new Set([Screens.CHANNEL, Screens.THREAD, ...SCREENS_AS_BOTTOM_SHEET]);

/** Used as the `screenLayout` of every stack. */
export function boundedScreen({route, children}: {route: {name: string; params?: object}; children: ReactNode}) {
  return (
    <ScreenBoundary subject={route.params} isStacked>
      {!ROUTE_GROUP.test(route.name) && !NAMED_BY_FOCUS.has(route.name) && <SpokenTitle />}
      {children}
    </ScreenBoundary>
  );
}

function SpokenTitle() {
  useDidMount(sayPage);
  return null;
}

type Props = {
  subject?: unknown;
  /** Adds a back button to the error. A tab or pane needs none, because the tab bar or channel list is still there. */
  isStacked?: boolean;
  children: ReactNode;
};

/** If a screen throws while it is drawn, this shows an error in its place instead of leaving the whole app blank. */
export function ScreenBoundary({subject, isStacked = false, children}: Props) {
  return (
    <ErrorBoundary subject={subject} fallback={(retry) => <ScreenFailed isStacked={isStacked} onRetry={retry} />}>
      <HeaderActionProvider>{children}</HeaderActionProvider>
    </ErrorBoundary>
  );
}

function ScreenFailed({isStacked, onRetry}: {isStacked: boolean; onRetry: () => void}) {
  const intl = useIntl();
  const {centerChannelBg} = useTheme();
  const route = useOwnRoute();
  const back = {text: intl.formatMessage({id: 'generic.back', defaultMessage: 'Back'}), onPress: navigateBack};

  // The header would still show the buttons of the failed screen, or the name of the route as its title.
  useLayoutEffect(() => route.setOptions({headerShown: false}), [route]);

  // The next start of the app must not open the failed screen again.
  useEffect(() => {
    startDetached(removeLastViewedChannelIdAndServer(), 'Forgetting the open channel');
    startDetached(removeLastViewedThreadIdAndServer(), 'Forgetting the open thread');
  }, []);

  return (
    <View style={[styles.screen, {backgroundColor: centerChannelBg}]}>
      <EmptyView
        drawing={<AlertSvgComponent />}
        title={intl.formatMessage({id: 'screen_failed.title', defaultMessage: "Couldn't show this screen"})}
        text={intl.formatMessage({
          id: 'screen_failed.text',
          defaultMessage: 'Something went wrong in the app. If it happens again, please report the problem.',
        })}
        button={{text: intl.formatMessage({id: 'loading_error.retry', defaultMessage: 'Retry'}), onPress: onRetry}}
        secondButton={isStacked && route.canGoBack() ? back : undefined}
      />
    </View>
  );
}

const styles = StyleSheet.create({screen: {flex: 1}});
