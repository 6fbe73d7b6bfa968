import {pressHeaderButton} from '@test/header_button';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';
import {useState} from 'react';

import type {Invitee} from '@/actions/remote/invite';

import {Invite} from '.';
import {Selection} from './selection';

function Field({onChange}: {onChange: (invitees: Invitee[]) => void}) {
  const [text, setText] = useState('');
  return <Selection text={text} onChangeText={setText} invitees={[]} onChange={onChange} offersEmails />;
}

test('an address can be invited although the search for accounts is refused', async () => {
  const signedIn = await signedInServer();
  const onChange = jest.fn();
  signedIn.server.answerWith(403);
  renderInApp(<Field onChange={onChange} />, signedIn);
  fireEvent.changeText(screen.getByTestId('invite.search_bar_input'), ' New@example.com ');
  fireEvent.press(await screen.findByTestId('invite.search_list_item.New@example.com'));
  expect(onChange).toHaveBeenCalledWith(['New@example.com']);
});

test.each([
  {name: 'takes the only suggestion', typed: 'new@example.com', suggestion: /new@/, picked: [[['new@example.com']]]},
  {name: 'takes nothing where nobody is found', typed: 'zzz', suggestion: /No one found/, picked: []},
])('Enter $name', async ({typed, suggestion, picked}) => {
  const onChange = jest.fn();
  renderInApp(<Field onChange={onChange} />, await signedInServer());
  const field = screen.getByTestId('invite.search_bar_input');
  fireEvent.changeText(field, typed);
  await screen.findByText(suggestion);
  fireEvent(field, 'submitEditing');
  expect(onChange.mock.calls).toEqual(picked);
});

test('"Send" also invites the address that still stands in the field', async () => {
  const signedIn = await signedInServer({config: {EnableEmailInvitations: 'true'}});
  renderInApp(<Invite />, signedIn);
  const field = await screen.findByTestId('invite.search_bar_input');
  fireEvent.changeText(field, 'anna@example.com');
  fireEvent.press(await screen.findByTestId('invite.search_list_item.anna@example.com'));
  fireEvent.changeText(field, 'bob@example.com ');
  pressHeaderButton();
  const {body} = await signedIn.server.waitForRequest('/invite/email');
  expect(body).toEqual(['anna@example.com', 'bob@example.com']);
});
