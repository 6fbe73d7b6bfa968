import {aUser} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen} from '@testing-library/react-native';

import {SettingsStore} from '@/managers/navigation/callbacks';

import {AutoCompleteSelector} from './auto_complete_selector';

const options = [
  {text: 'Red', value: 'r'},
  {text: 'Blue', value: 'b'},
];

test.each([
  {props: {options, selected: ['b', 'r']}, text: 'Blue, Red'},
  {props: {options, selected: 'gone'}, text: 'Select an option'},
  {props: {dataSource: 'users', selected: ['nobody', 'other']}, text: /^Someone, bob/i},
  {props: {dataSource: 'channels', selected: ['far', 'gone']}, text: 'Far away, Unknown channel'},
])('what is selected, known or not, is named $text', async ({props, text}) => {
  const signedIn = await signedInServer();
  signedIn.server.addChannel({id: 'far', name: 'far', display_name: 'Far away', team_id: 'team'});
  renderInApp(<AutoCompleteSelector {...props} />, signedIn);
  expect(await screen.findByText(text)).toBeVisible();
});

test('names a picked user who is not stored, until its owner empties it', async () => {
  const onSelected = jest.fn();
  const field = (selected: string) => (
    <AutoCompleteSelector dataSource='users' selected={selected} onSelected={onSelected} />
  );
  renderInApp(field(''), await signedInServer());
  fireEvent.press(screen.getByRole('button'));
  act(() => SettingsStore.getIntegrationsSelectCallback()?.(aUser({id: 'new', first_name: 'Ann', last_name: 'Lee'})));
  expect(onSelected.mock.calls).toEqual([[{text: 'Ann Lee', value: 'new'}]]);

  screen.rerender(field('new'));
  expect(screen.getByText('Ann Lee')).toBeVisible();
  screen.rerender(field(''));
  expect(screen.getByText('Select an option')).toBeVisible();
});
