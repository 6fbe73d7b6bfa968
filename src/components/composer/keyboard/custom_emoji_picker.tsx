import type {StyleProp, ViewStyle} from 'react-native';
import Animated, {useAnimatedStyle} from 'react-native-reanimated';

import {EmojiPicker} from '@/components/emoji_picker';
import {SEARCH_INPUT_HEIGHT} from '@/constants/view';
import {device} from '@/platform/device';
import {useTheme} from '@/theme/provider';
import {deleteLastGrapheme} from '@/utils/characters';

import {useKeyboardState} from './state';
import {useInsertEmoji} from './use_insert_emoji';

/** The search field and one row of emoji. */
const LEAST_HEIGHT = SEARCH_INPUT_HEIGHT + 60;

/** The emoji picker in the keyboard's place. It writes at the composer's cursor. */
export function CustomEmojiPicker({style}: {style: StyleProp<ViewStyle>}) {
  const theme = useTheme();
  const {stateContext, updateValue, updateCursorPosition, ...state} = useKeyboardState();
  const insertEmoji = useInsertEmoji();
  const {inputAccessoryHeight} = stateContext;
  const height = useAnimatedStyle(() => ({
    height: inputAccessoryHeight.get(),
    minHeight: Math.min(inputAccessoryHeight.get(), LEAST_HEIGHT),
  }));

  function insert(name: string) {
    insertEmoji(name);
    // With a mouse, the field gets the focus back, or Enter would pick the emoji again. On a touch screen, that would
    // bring up the keyboard over the picker.
    if (device.hasMouse()) {
      stateContext.isPickingEmoji.set(true);
      state.inputRef.current?.focus();
      stateContext.isPickingEmoji.set(false);
    }
  }

  function deleteLast() {
    const position = stateContext.cursorPosition.get();
    updateValue((text) => {
      const rest = deleteLastGrapheme(text, position);
      updateCursorPosition(rest.cursorPosition);
      return rest.text;
    });
  }

  return (
    <Animated.View style={[{flexShrink: 1, overflow: 'hidden', backgroundColor: theme.centerChannelBg}, style, height]}>
      <EmojiPicker
        onEmojiPress={insert}
        onDeletePress={deleteLast}
        onKeyboardPress={() => state.inputRef.current?.focus()}
        isEmojiSearchFocused={state.isEmojiSearchFocused}
        setIsEmojiSearchFocused={state.setIsEmojiSearchFocused}
        testID='custom_emoji_picker'
      />
    </Animated.View>
  );
}
