import {Text} from 'react-native';

import {directionOf} from './drawn_text';

test.each([
  ['• 1. مرحبا hello', 'rtl'],
  ['שלום', 'rtl'],
  ['hello مرحبا', undefined],
  ['12 :)', undefined],
])('a row that says %p runs %s', (text, direction) => {
  const drawn = [
    null,
    <Text key='a'>
      <Text>{text}</Text>
    </Text>,
  ];
  expect(directionOf(drawn)?.direction).toBe(direction);
});
