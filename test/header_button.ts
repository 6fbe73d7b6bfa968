import {act} from '@testing-library/react-native';
import type {ReactElement} from 'react';

import type {NavigationButtonProps} from '@/components/header/navigation_button';
import {testDevice} from '@/platform/testing';

/** The button that the screen has put at the right of its route's header. */
export function headerButton() {
  const button = testDevice.router.options().headerRight?.({}) as ReactElement<NavigationButtonProps>;
  return button.props;
}

/** Presses it as the user would, so not while it is disabled. */
export function pressHeaderButton(): void {
  const {disabled, onPress} = headerButton();
  if (!disabled) {
    act(() => {
      onPress();
    });
  }
}
