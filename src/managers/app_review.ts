import {firstValueFrom} from 'rxjs';

import {storeFirstLaunch} from '@/actions/local/global';
import {General} from '@/constants/general';
import {Launch, type LaunchType} from '@/constants/launch';
import {LocalConfig} from '@/constants/local_config';
import {getDontAskForReview, getFirstLaunch, getLastAskedForReview} from '@/database/queries/global';
import {areAllServersSupported} from '@/database/queries/servers';
import {storeReview} from '@/platform/store_review';
import {handsRest$} from '@/utils/hands';
import {createStore} from '@/utils/store';

export const ReviewPromptStore = createStore({visible: false, hasAskedBefore: false});

/** Asks for feedback after the user has answered that the app needs work. */
export const ShareFeedbackStore = createStore({visible: false});

/** Invites the user to rate the app: some time after its first use, and then at long intervals. */
export async function tryRunAppReview(launchType?: LaunchType, coldStart?: boolean): Promise<void> {
  if (!coldStart || launchType !== Launch.Normal || !(await mayAsk())) {
    return;
  }
  const lastAsked = await getLastAskedForReview();
  const since = lastAsked || (await getFirstLaunch());
  if (!since) {
    await storeFirstLaunch();
  } else if (Date.now() - since > (lastAsked ? General.TIME_TO_NEXT_REVIEW : General.TIME_TO_FIRST_REVIEW)) {
    await firstValueFrom(handsRest$);
    ReviewPromptStore.set({visible: true, hasAskedBefore: lastAsked > 0});
  }
}

async function mayAsk() {
  return (
    LocalConfig.ShowReview &&
    (await storeReview.isAvailable()) &&
    (await areAllServersSupported()) &&
    !(await getDontAskForReview())
  );
}
