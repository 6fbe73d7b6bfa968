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

test.each([
  {name: 'takes the only suggestion', typed: 'new@example.com', suggestion: /new@/, picked: [[['new@example.com']]]},
  {name: 'takes nothing where nobody is found', typed: 'zzz', suggestion: /No one found/, picked: []},
])('Enter $name', async ({typed, suggestion, picked}) => {
  const onChange = jest.fn();
  renderInApp(<Selection invitees={[]} onChange={onChange} offersEmails />, await signedInServer());
  const field = screen.getByTestId('invite.search_bar_input');
  fireEvent.changeText(field, typed);
  await screen.findByText(suggestion);
  fireEvent(field, 'submitEditing');
  expect(onChange.mock.calls).toEqual(picked);
});
