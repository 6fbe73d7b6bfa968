import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen} from '@testing-library/react-native';

import {SettingsStore} from '@/managers/navigation/callbacks';

import {ComponentLibrary} from '.';

function choose(name: string, value: string) {
  fireEvent.press(screen.getByTestId(`${name}.input.value`));
  act(() => SettingsStore.getIntegrationsSelectCallback()?.({text: value, value}));
}

test('draws every combination, and keeps what was edited under another theme', async () => {
  renderInApp(<ComponentLibrary />, await signedInServer());
  choose('Component', 'Button');
  fireEvent.changeText(screen.getByDisplayValue('Some text'), 'Go');
  expect(screen.queryByText(/PROPS/)).toBeNull();

  choose('size', 'ALL');
  choose('emphasis', 'ALL');
  choose('Theme', 'onyx');
  expect(screen.getAllByRole('button', {name: 'Go'})).toHaveLength(16);
  expect(screen.getAllByText(/PROPS/)[1]).toHaveTextContent('PROPS: emphasis: secondary, size: xs,');
});
