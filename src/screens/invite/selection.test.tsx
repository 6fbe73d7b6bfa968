import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';

import {Selection} from './selection';

test('an address can be invited although the search for accounts is refused', async () => {
  const signedIn = await signedInServer();
  const onChange = jest.fn();
  signedIn.server.answerWith(403);
  renderInApp(<Selection invitees={[]} onChange={onChange} offersEmails />, signedIn);
  fireEvent.changeText(screen.getByTestId('invite.search_bar_input'), ' New@example.com ');
  fireEvent.press(await screen.findByTestId('invite.search_list_item.New@example.com'));
  expect(onChange).toHaveBeenCalledWith(['New@example.com']);
});
