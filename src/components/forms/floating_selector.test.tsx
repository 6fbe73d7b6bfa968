import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen} from '@testing-library/react-native';

import {SettingsStore} from '@/managers/navigation/callbacks';

import {FloatingSelector} from './floating_selector';

test('names what is chosen, and opens the choice unless it is disabled', async () => {
  const options = [{text: 'Daily', value: 'd'}];
  const field = (disabled: boolean) => (
    <FloatingSelector label='Reminder' placeholder='None' options={options} selected='d' disabled={disabled} />
  );
  renderInApp(field(true), await signedInServer());
  expect(screen.getByText('Daily')).toBeVisible();
  fireEvent.press(screen.getByRole('button'));
  expect(SettingsStore.getIntegrationsSelectCallback()).toBeUndefined();
  screen.rerender(field(false));
  fireEvent.press(screen.getByRole('button'));
  expect(SettingsStore.getIntegrationsSelectCallback()).toBeDefined();
});
