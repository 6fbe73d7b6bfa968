import {renderInApp} from '@test/render';
import {fireEvent, screen, userEvent} from '@testing-library/react-native';

import {OptionItem} from '.';

test.each([
  [{type: 'default'}, ['']],
  [{type: 'radio', value: 'all'}, ['all']],
  [{type: 'arrow', disabled: true}, []],
  [{type: 'none'}, []],
] as const)('a press on the label of %j acts with %j', async (props, values) => {
  const action = jest.fn();
  renderInApp(<OptionItem {...props} label='Notify' action={action} />);
  await userEvent.press(screen.getByText('Notify'));
  expect(action.mock.calls.flat()).toEqual(values);
});

test("the switch and the remove button bear their row's name, and act by themselves", async () => {
  const heard: unknown[] = [];
  const action = (value: unknown) => heard.push(value);
  renderInApp(
    <>
      <OptionItem type='toggle' label='Mute' action={action} />
      <OptionItem type='remove' label='lunch' value='row' action={action} onRemove={() => action('removed')} />
    </>,
  );
  fireEvent(screen.getByRole('switch', {name: 'Mute'}), 'valueChange', true);
  await userEvent.press(screen.getByRole('button', {name: 'Remove lunch'}));
  expect(heard).toEqual([true, 'removed']);
});

test.each([
  [{selected: false}, [true]],
  [{selected: true}, [false]],
  [{disabled: true}, []],
])('a press beside the switch of %j acts with %j', async (props, values) => {
  const action = jest.fn();
  renderInApp(<OptionItem {...props} type='toggle' label='Mute' action={action} />);
  await userEvent.press(screen.getByTestId('optionItem.row', {includeHiddenElements: true}));
  expect(action.mock.calls.flat()).toEqual(values);
});
