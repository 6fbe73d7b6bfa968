import type {ReactNode} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {storeDontAskForReview, storeLastAskForReview} from '@/actions/local/global';
import {ExternalLinks} from '@/constants/local_config';
import {ReviewPromptStore, ShareFeedbackStore} from '@/managers/app_review';
import {showAlert} from '@/platform/alerts';
import {storeReview} from '@/platform/store_review';
import {startDetached} from '@/utils/detached';
import {logError} from '@/utils/log';
import {tryOpenURL} from '@/utils/url/open';

import {ReviewAppIllustration, ShareFeedbackIllustration} from './illustrations/prompts';
import {PromptCard} from './prompt_card';

const messages = defineMessages({
  close: {id: 'generic.close', defaultMessage: 'Close'},
  enjoying: {id: 'rate.title', defaultMessage: 'Enjoying Tavrinelle?'},
  tellUs: {id: 'rate.subtitle', defaultMessage: 'Let us know what you think.'},
  needsWork: {id: 'rate.button.needs_work', defaultMessage: 'Needs work'},
  loveIt: {id: 'rate.button.yes', defaultMessage: 'Love it!'},
  never: {id: 'rate.dont_ask_again', defaultMessage: "Don't ask me again"},
  errorTitle: {id: 'rate.error.title', defaultMessage: 'Error'},
  errorText: {id: 'rate.error.text', defaultMessage: 'There has been an error while opening the review modal.'},
  share: {id: 'share_feedback.title', defaultMessage: 'Would you share your feedback?'},
  better: {
    id: 'share_feedback.subtitle',
    defaultMessage: "We'd love to hear how we can make your experience better.",
  },
  no: {id: 'share_feedback.button.no', defaultMessage: 'No, thanks'},
  yes: {id: 'share_feedback.button.yes', defaultMessage: 'Yes'},
});

/** The pages beneath the prompts. While a prompt is open, neither the focus nor a screen reader can reach them. */
export function BeneathPrompts({children}: {children: ReactNode}) {
  const isAsking = [ReviewPromptStore.useValue(), ShareFeedbackStore.useValue()].some(({visible}) => visible);
  return (
    <View collapsable={false} style={styles.fill} aria-hidden={isAsking}>
      {children}
    </View>
  );
}

/** Asks whether the user likes the app, and then for a rating in the store or for feedback. */
export function ReviewAppContainer() {
  const {formatMessage} = useIntl();
  const {visible, hasAskedBefore} = ReviewPromptStore.useValue();
  if (!visible) {
    return null;
  }

  async function rate() {
    try {
      await storeReview.request();
    } catch (error) {
      logError('The review dialog did not open', error);
      showAlert(formatMessage(messages.errorTitle), formatMessage(messages.errorText));
    }
  }

  return (
    <PromptCard
      title={formatMessage(messages.enjoying)}
      subtitle={formatMessage(messages.tellUs)}
      illustration={<ReviewAppIllustration />}
      closeLabel={formatMessage(messages.close)}
      no={{text: formatMessage(messages.needsWork), onAnswer: () => ShareFeedbackStore.set({visible: true})}}
      yes={{text: formatMessage(messages.loveIt), onAnswer: () => startDetached(rate(), 'Rating the app')}}
      never={
        hasAskedBefore
          ? {
              text: formatMessage(messages.never),
              onPress: () => startDetached(storeDontAskForReview(), 'Never asking again'),
            }
          : undefined
      }
      onClose={() => startDetached(storeLastAskForReview(), 'Noting when the user was asked')}
      onDismiss={() => ReviewPromptStore.set({visible: false, hasAskedBefore})}
      testID='review_app'
    />
  );
}

/** Offers to open the page where feedback is collected. */
export function ShareFeedbackContainer() {
  const {formatMessage} = useIntl();
  const {visible} = ShareFeedbackStore.useValue();
  if (!visible) {
    return null;
  }
  const openForum = () =>
    tryOpenURL(ExternalLinks.FEEDBACK_FORUM, (error) => logError('Opening the feedback page failed', error));
  return (
    <PromptCard
      title={formatMessage(messages.share)}
      subtitle={formatMessage(messages.better)}
      illustration={<ShareFeedbackIllustration />}
      closeLabel={formatMessage(messages.close)}
      no={{text: formatMessage(messages.no), onAnswer() {}}}
      yes={{text: formatMessage(messages.yes), onAnswer: openForum}}
      onDismiss={() => ShareFeedbackStore.set({visible: false})}
      testID='share_feedback'
    />
  );
}

const styles = StyleSheet.create({fill: {flex: 1}});
