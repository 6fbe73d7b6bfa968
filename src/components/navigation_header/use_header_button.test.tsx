import {renderInApp} from '@test/render';
import {fireEvent, screen} from '@testing-library/react-native';

import {FloatingTextInput} from '@/components/floating_text_input';
import {HeaderActionProvider} from '@/components/header/header_action';
import {testDevice} from '@/platform/testing';

import {useHeaderButton} from './use_header_button';

const save = jest.fn();

afterEach(() => {
  save.mockClear();
  testDevice.reset();
});

function Form({name, disabled}: {name: string; disabled?: boolean}) {
  useHeaderButton({text: 'Save', onPress: () => save(name), disabled, testID: 'save'});
  return <Fields name={name} />;
}

function Fields({name}: {name: string}) {
  return (['one', 'several'] as const).map((lines) => (
    <FloatingTextInput key={lines} multiline={lines === 'several'} testID={`${name}.${lines}`} />
  ));
}

test("Enter in a field of one line presses the button in its own screen's header", () => {
  renderInApp(
    <>
      <HeaderActionProvider>
        <Form name='beneath' />
      </HeaderActionProvider>
      <HeaderActionProvider>
        <Form name='incomplete' disabled />
      </HeaderActionProvider>
      <HeaderActionProvider>
        <Fields name='plain' />
      </HeaderActionProvider>
    </>,
  );
  for (const field of ['incomplete.one', 'plain.one', 'beneath.several', 'beneath.one']) {
    fireEvent(screen.getByTestId(field), 'submitEditing');
  }
  expect(save.mock.calls).toEqual([['beneath']]);
});

test('on a keyboard on the screen, Enter does so only in the last field', () => {
  testDevice.keyboard.setHeight(300);
  renderInApp(
    <HeaderActionProvider>
      <Form name='first' />
      <FloatingTextInput testID='last' />
    </HeaderActionProvider>,
  );
  fireEvent(screen.getByTestId('first.one'), 'submitEditing');
  expect(save).not.toHaveBeenCalled();
  fireEvent(screen.getByTestId('last'), 'submitEditing');
  expect(save).toHaveBeenCalledTimes(1);
});
