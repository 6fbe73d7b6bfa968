import {render, screen, userEvent} from '@testing-library/react-native';
import {Text} from 'react-native';

import {TouchFeedback} from './touch_feedback';

test.each([
  {disabled: false, calls: ['press', 'long press']},
  {disabled: true, calls: []},
])('TouchFeedback with disabled $disabled keeps its presses from the row around it', async ({disabled, calls}) => {
  const heard: string[] = [];
  render(
    <TouchFeedback role='none' onPress={() => heard.push('row')}>
      <TouchFeedback
        disabled={disabled}
        onPress={() => heard.push('press')}
        onLongPress={() => heard.push('long press')}
      >
        <Text>Join</Text>
      </TouchFeedback>
    </TouchFeedback>,
  );
  const button = screen.getByRole('button', {name: 'Join', disabled});
  await userEvent.press(button);
  await userEvent.longPress(button);
  expect(heard).toEqual(calls);
});
