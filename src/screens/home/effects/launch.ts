import {useEffect, useEffectEvent} from 'react';
import {useIntl} from 'react-intl';

import {DeepLink} from '@/constants/deep_link';
import {Launch} from '@/constants/launch';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeShowToS} from '@/database/queries/terms_of_service';
import {useServer, useServerUrl} from '@/database/server_context';
import {tryRunAppReview} from '@/managers/app_review';
import type {LaunchProps} from '@/managers/launch/route';
import {alertInvalidDeepLink, parseAndHandleDeepLink} from '@/managers/navigation/deep_links';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {useOwnRoute} from '@/platform/router';
import type {ParsedDeepLink} from '@/utils/deep_links';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';

let hasTriedReview = false;

/** Finishes what the start of the app has begun. */
export function useLaunch(launch: Partial<LaunchProps>): void {
  const serverUrl = useServerUrl();
  useLaunchLink(launch);
  useTermsOrReview(launch);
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
    if (type === DeepLink.Invalid || (await parseAndHandleDeepLink(url, intl, Screens.HOME, true)).error) {
      alertInvalidDeepLink(intl);
    }
  });

  useEffect(() => {
    if (link) {
      // A change of server builds the home anew on the same route, and the link would lead back to its own server.
      route.clearParams('extra', 'launchError');
      startDetached(follow(link), 'Following the link');
    }
  }, [link, route]);
}

/** Who has terms to read is not asked for a rating on top of them. */
function useTermsOrReview({launchType, coldStart}: Partial<LaunchProps>) {
  const {database} = useServer();
  const showToS = useObserved(() => observeShowToS(database), [database]);
  const askForReview = useEffectEvent(() => startDetached(tryRunAppReview(launchType, coldStart), 'tryRunAppReview'));

  useEffect(() => {
    if (showToS === undefined) {
      return;
    }
    if (showToS && !NavigationStore.isToSOpen()) {
      navigateToScreen(Screens.TERMS_OF_SERVICE);
    }
    if (!showToS && !hasTriedReview) {
      askForReview();
    }
    hasTriedReview = true;
  }, [showToS]);
}
