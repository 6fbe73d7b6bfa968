import {View} from 'react-native';

import {useKeyboardHeight} from '@/platform/keyboard';

/**
 * Stands last in a fitted sheet with a text field, and lifts it above the keyboard, which lies over the sheet. The
 * library does so only for text fields of its own.
 */
export function KeyboardRoom() {
  return <View style={{height: useKeyboardHeight()}} />;
}
