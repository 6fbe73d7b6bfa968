import {answerAlert} from '@test/alerts';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen, waitFor} from '@testing-library/react-native';
import {firstValueFrom} from 'rxjs';

import {DAY} from '@/constants/durations';
import {observeShowToS} from '@/database/queries/terms_of_service';
import {getCurrentUser} from '@/database/queries/user';

import {TermsOfService} from '.';

const serverWithTerms = (config?: Record<string, string>) =>
  signedInServer({
    config: {EnableCustomTermsOfService: 'true', CustomTermsOfServiceId: 'terms', ...config},
    prepare: (server) => server.state.termsOfService.save({id: 'terms', text: 'Be kind.'}),
  });

const press = async (name: string) => fireEvent.press(await screen.findByRole('button', {name}));

test.each([
  {accepted: 'older', period: '0', isDue: true},
  {accepted: 'terms', period: '0', isDue: false},
  {accepted: 'terms', period: '7', isDue: true},
  {accepted: 'terms', period: '9', isDue: false},
])('$accepted accepted 8 days ago with a period of $period: due $isDue', async ({accepted, period, isDue}) => {
  const {database} = await serverWithTerms({CustomTermsOfServiceReAcceptancePeriod: period});
  const user = await getCurrentUser(database);
  await user?.update((row) =>
    Object.assign(row, {termsOfServiceId: accepted, termsOfServiceCreateAt: Date.now() - 8 * DAY}),
  );
  expect(await firstValueFrom(observeShowToS(database))).toBe(isDue);
});

test('the terms can be accepted although loading and answering fail once each', async () => {
  const signedIn = await serverWithTerms();
  signedIn.server.answerWith(404, undefined, {times: 1});
  renderInApp(<TermsOfService />, signedIn);
  await press('Retry');
  await screen.findByText('Be kind.');

  signedIn.server.answerWith(403, undefined, {times: 1});
  await press('Accept');
  await answerAlert('Try Again');
  await waitFor(async () => expect(await firstValueFrom(observeShowToS(signedIn.database))).toBe(false));
  expect(signedIn.server.state.users.require('user').terms_of_service_id).toBe('terms');
});

test('a server that is silent about its terms leaves the way to the others open', async () => {
  const signedIn = await serverWithTerms();
  signedIn.server.stall('/terms_of_service');
  renderInApp(<TermsOfService />, signedIn);
  expect(await screen.findByRole('button', {name: 'Your servers'})).toBeVisible();
});

test('declining leads back, and only logging out ends the session', async () => {
  const signedIn = await serverWithTerms();
  renderInApp(<TermsOfService />, signedIn);
  await press('Decline');
  await answerAlert('Back to the terms');
  await press('Decline');
  await answerAlert('Logout');
  await waitFor(() => expect(signedIn.server.state.sessions.size).toBe(0));
});
