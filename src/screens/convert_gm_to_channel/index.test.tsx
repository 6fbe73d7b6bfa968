import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';

import {ConvertGMToChannel} from '.';

test('details that did not come can be asked for again', async () => {
  const signedIn = await signedInServer();
  const {server} = signedIn;
  server.addUser({username: 'carol'});
  const group = server.addConversation('alice', 'bob', 'carol');
  server.answerWith(403, undefined, {times: 1});
  renderInApp(<ConvertGMToChannel channelId={group.id} />, signedIn);
  fireEvent.press(await screen.findByRole('button', {name: /try again|retry/i}));
  await screen.findByTestId('convert_gm_to_channel.screen');
});
