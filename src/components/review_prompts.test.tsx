import {eventually} from '@test/eventually';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen} from '@testing-library/react-native';
import {Text} from 'react-native';

import {getDontAskForReview, getLastAskedForReview} from '@/database/queries/global';
import {ReviewPromptStore} from '@/managers/app_review';
import {testDevice} from '@/platform/testing';

import {BeneathPrompts, ReviewAppContainer, ShareFeedbackContainer} from './review_prompts';

const press = (name: string) => async () => fireEvent.press(screen.getByRole('button', {name}));
const goBack = () => act(async () => testDevice.backButton.press());

/** What has changed for the user in the end, apart from the prompts. */
const outcome = async () => ({
  isAskedAgain: !(await getDontAskForReview()),
  reviews: testDevice.review.requests(),
  alert: testDevice.alerts.current()?.message,
  opened: testDevice.links.opened,
});

const isPageReachable = () => screen.queryByText('The page', {includeHiddenElements: false}) !== null;

const NOTHING = {isAskedAgain: true, reviews: 0, alert: undefined, opened: []};

test.each([
  {name: 'a rating', answers: [press('Love it!')], result: {...NOTHING, reviews: 1}},
  {
    name: 'a rating that the store refuses',
    answers: [async () => testDevice.review.failNext(), press('Love it!')],
    result: {...NOTHING, alert: 'There has been an error while opening the review modal.'},
  },
  {
    name: 'feedback',
    answers: [press('Needs work'), press('Yes')],
    result: {...NOTHING, opened: ['https://example.com/feedback']},
  },
  {name: 'neither', answers: [press('Needs work'), press('No, thanks')], result: NOTHING},
  {name: 'no answer', answers: [goBack], result: NOTHING},
  {name: 'never again', answers: [press("Don't ask me again")], result: {...NOTHING, isAskedAgain: false}},
])('the prompt leads to $name, and notes that it has asked', async ({answers, result}) => {
  const signedIn = await signedInServer();
  testDevice.review.setAvailable(true);
  renderInApp(
    <>
      <BeneathPrompts>
        <Text>The page</Text>
      </BeneathPrompts>
      <ReviewAppContainer />
      <ShareFeedbackContainer />
    </>,
    signedIn,
  );
  act(() => ReviewPromptStore.set({visible: true, hasAskedBefore: true}));
  for (const answer of answers) {
    expect(isPageReachable()).toBe(false);
    await answer();
    await act(() => new Promise((resolve) => setTimeout(resolve, 400)));
  }
  await eventually(async () => expect(await outcome()).toEqual(result));
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(isPageReachable()).toBe(true);
  expect(await getLastAskedForReview()).toBeGreaterThan(0);
});
