import {waitFor} from '@testing-library/react-native';

import {testDevice} from '@/platform/testing';

/** Waits for an alert with this button, presses it, and returns what the alert showed. */
export async function answerAlert(button: string) {
  const shown = await waitFor(() => {
    const {title, message, buttons = []} = testDevice.alerts.current() ?? {};
    const texts = buttons.map(({text}) => text);
    expect(texts).toContain(button);
    return {title, message, buttons: texts};
  });
  testDevice.alerts.press(button);
  return shown;
}
