import {pressHeaderButton} from '@test/header_button';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';

import {CreateOrEditChannel} from '.';

test('a channel that is to be private is so from the start', async () => {
  const signedIn = await signedInServer();
  renderInApp(<CreateOrEditChannel />, signedIn);
  fireEvent.changeText(await screen.findByTestId('channel_info_form.display_name.input'), 'Salaries');
  fireEvent.press(screen.getByTestId('channel_info_form.make_private.row', {includeHiddenElements: true}));
  pressHeaderButton();
  const {body} = await signedIn.server.waitForRequest('POST /api/v4/channels');
  expect(body).toMatchObject({display_name: 'Salaries', type: 'P'});
});
