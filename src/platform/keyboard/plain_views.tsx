import {ScrollView} from 'react-native';

import type {KeyboardDriver} from '.';

/** The keyboard's views where no keyboard ever covers the app. */
export const plainViews = {
  KeyboardProvider: ({children}) => children,
  // The browser's toolkit would take the focus from a field at every scroll, also at one that shows this very field.
  KeyboardAwareScrollView: (props) => <ScrollView {...props} keyboardDismissMode='none' />,
  KeyboardGestureArea: ({children}) => children,
} satisfies Partial<KeyboardDriver>;
