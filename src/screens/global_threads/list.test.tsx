import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';

import {ThreadsList} from './list';

test('threads that could not be fetched do not pass for none', async () => {
  const app = await signedInServer({config: {CollapsedThreads: 'always_on'}});
  const answerAgain = app.server.answerWith(500, '/threads');
  renderInApp(<ThreadsList teamId='team' initialTab='all' />, app);
  const retry = await screen.findByText('Retry');
  expect(screen.queryByText('No followed threads yet')).toBeNull();

  answerAgain();
  fireEvent.press(retry);
  expect(await screen.findByText('No followed threads yet')).toBeOnTheScreen();
});
