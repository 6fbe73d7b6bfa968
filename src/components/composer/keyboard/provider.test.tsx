import {renderInApp} from '@test/render';
import {act} from '@testing-library/react-native';
import {useEffect} from 'react';

import {testDevice} from '@/platform/testing';

import {KeyboardStateProvider} from './provider';
import {type KeyboardStateContextValue, useKeyboardState} from './state';

function Probe({onState}: {onState: (state: KeyboardStateContextValue) => void}) {
  const state = useKeyboardState();
  useEffect(() => {
    onState(state);
  }, [onState, state]);
  return null;
}

afterEach(() => jest.useRealTimers());

test('the composer rides on the keyboard, and stays put while the emoji picker takes its place', async () => {
  jest.useFakeTimers();
  const states: KeyboardStateContextValue[] = [];
  renderInApp(
    <KeyboardStateProvider enabled tabBarHeight={50}>
      <Probe onState={(state) => states.push(state)} />
    </KeyboardStateProvider>,
  );
  const {stateContext, stateMachine} = states[0];
  async function after(step: () => void) {
    await act(async () => step());
    await act(() => jest.advanceTimersByTimeAsync(400));
    const picker = states.at(-1)?.showInputAccessoryView && stateContext.inputAccessoryHeight.get();
    return {lift: stateContext.postInputTranslateY.get(), picker};
  }

  expect(await after(() => testDevice.keyboard.setHeight(330))).toEqual({lift: 280, picker: false});
  await after(stateMachine.onUserOpenEmoji);
  expect(await after(() => testDevice.keyboard.setHeight(0))).toEqual({lift: 280, picker: 280});
  expect(await after(() => testDevice.keyboard.setHeight(330))).toEqual({lift: 280, picker: false});
  expect(await after(() => testDevice.keyboard.setHeight(0))).toEqual({lift: 0, picker: false});
  expect(await after(stateMachine.onUserOpenEmoji)).toEqual({lift: 280, picker: 280});
  expect(await after(stateMachine.onUserCloseEmoji)).toEqual({lift: 0, picker: false});
});
