import {useEffect, useEffectEvent} from 'react';
import {useIntl} from 'react-intl';

import {DeepLink} from '@/constants/deep_links';
import {Launch} from '@/constants/launch';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeShowToS} from '@/database/queries/terms_of_service';
import {useServer} from '@/database/server_context';
import {tryRunAppReview} from '@/managers/app_review';
import {alertInvalidDeepLink, parseAndHandleDeepLink} from '@/managers/navigation/deep_links';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {LaunchProps} from '@/managers/navigation/screen_props';
import {NavigationStore, useCurrentScreen} from '@/managers/navigation/store';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {useOwnRoute} from '@/platform/router';
import type {ParsedDeepLink} from '@/utils/deep_links';
import {startDetached} from '@/utils/detached';
import {handsRest$} from '@/utils/hands';
import {useDidMount} from '@/utils/hooks/use_did_mount';

let hasTriedReview = false;

/** Does what remains after the start of the app: opens its link, shows the terms and may ask for a review. */
export function useLaunch(launch: Partial<LaunchProps>): void {
  const {serverUrl, database} = useServer();
  const showToS = useObserved(() => observeShowToS(database), [database]);
  useLaunchLink(launch);
  useTermsOfService(showToS);
  useReview(launch, showToS);
  useDidMount(() => {
    PerformanceMetricsManager.finishLoad('HOME', serverUrl);
    PerformanceMetricsManager.measureTimeToInteraction();
  });
}

function useLaunchLink({launchType, extra}: Partial<LaunchProps>) {
  const intl = useIntl();
  const route = useOwnRoute();
  const link = launchType === Launch.DeepLink && extra && 'url' in extra ? extra : undefined;

  const follow = useEffectEvent(async ({type, url}: ParsedDeepLink) => {
    if (
      type === DeepLink.Invalid ||
      (await parseAndHandleDeepLink(url, {intl, location: Screens.HOME, asServer: true})).error
    ) {
      alertInvalidDeepLink(intl);
    }
  });

  useEffect(() => {
    if (link && NavigationStore.takeLaunchLink(link.url)) {
      route.clearParams('extra', 'launchError');
      startDetached(follow(link), 'Following the link');
    }
  }, [link, route]);
}

/** Opening a link or a notification closes all sheets, so the terms open again until they are answered. */
function useTermsOfService(showToS?: boolean) {
  const screen = useCurrentScreen();
  useEffect(() => {
    if (!showToS || screen === Screens.TERMS_OF_SERVICE) {
      return undefined;
    }
    const opening = handsRest$.subscribe(
      () => NavigationStore.isToSOpen() || navigateToScreen(Screens.TERMS_OF_SERVICE),
    );
    return () => opening.unsubscribe();
  }, [showToS, screen]);
}

/** Asks for a review of the app, unless there are terms of service to accept. */
function useReview({launchType, coldStart}: Partial<LaunchProps>, showToS?: boolean) {
  useEffect(() => {
    if (showToS === false && !hasTriedReview) {
      startDetached(tryRunAppReview(launchType, coldStart), 'tryRunAppReview');
    }
    hasTriedReview ||= showToS !== undefined;
  }, [launchType, coldStart, showToS]);
}
