import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';

import {EditProfile} from '.';

test.each([
  {name: 'a change', typed: [['nickname', 'Bo']], canSave: true},
  {
    name: 'a change that is taken back',
    typed: [
      ['nickname', 'Bo'],
      ['nickname', ''],
    ],
    canSave: false,
  },
  {
    name: 'a change beside one that is taken back',
    typed: [
      ['nickname', 'Bo'],
      ['position', 'x'],
      ['position', ''],
    ],
    canSave: true,
  },
])('after $name the profile can be saved: $canSave', async ({typed, canSave}) => {
  renderInApp(<EditProfile isTablet />, await signedInServer());
  for (const [field, text] of typed) {
    fireEvent.changeText(await screen.findByTestId(`edit_profile_form.${field}.input`), text);
  }
  expect(screen.getByRole('button', {name: 'Save', disabled: !canSave})).toBeTruthy();
});
