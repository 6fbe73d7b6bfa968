import {act, render, screen} from '@testing-library/react-native';

import {Badge} from './badge';

test.each([
  [-1, ''],
  [0, '0'],
  [98, '98'],
  [99, '99+'],
])('a Badge of %d reads "%s"', (value, text) => {
  render(<Badge value={value} testID='badge' />);
  expect(screen.getByTestId('badge')).toHaveTextContent(text);
});

test.each([
  {changes: [true, false], staysDrawn: false},
  {changes: [true, false, true], staysDrawn: true},
])('a hidden Badge set to $changes keeps its count while it fades', ({changes, staysDrawn}) => {
  jest.useFakeTimers();
  render(<Badge value={5} visible={false} />);
  for (const visible of changes) {
    screen.rerender(<Badge value={visible ? 5 : 0} visible={visible} />);
    act(() => jest.advanceTimersByTime(100));
    expect(screen.queryByText('5')).not.toBeNull();
  }
  act(() => jest.advanceTimersByTime(200));
  expect(screen.queryByText('5') !== null).toBe(staysDrawn);
  jest.useRealTimers();
});
