import {renderInApp} from '@test/render';
import {fireEvent, screen} from '@testing-library/react-native';

import {SearchBar} from './search_bar';

const field = () => screen.getByPlaceholderText('Search');

test.each([
  ['Clear search', ['"ann"', '""', 'cleared']],
  ['Cancel', ['"ann"', 'cancelled']],
])('%s empties the field', (name, expected) => {
  const heard: string[] = [];
  renderInApp(
    <SearchBar
      onChangeText={(text) => heard.push(`"${text}"`)}
      onClear={() => heard.push('cleared')}
      onCancel={() => heard.push('cancelled')}
    />,
  );
  fireEvent.changeText(field(), 'ann');
  fireEvent.press(screen.getByRole('button', {name}));
  expect(field()).toHaveDisplayValue('');
  expect(heard).toEqual(expected);
});

test('keeps what is typed until its owner gives another text', () => {
  renderInApp(<SearchBar value='a' />);
  fireEvent.changeText(field(), 'ann');
  screen.rerender(<SearchBar value='a' />);
  expect(field()).toHaveDisplayValue('ann');
  screen.rerender(<SearchBar value='in:town' />);
  expect(field()).toHaveDisplayValue('in:town');
});
