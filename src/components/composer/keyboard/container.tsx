import {type ReactNode, useEffect} from 'react';
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native';
import Animated, {useAnimatedStyle} from 'react-native-reanimated';

import {isEdgeToEdge} from '@/constants/device';
import {Events} from '@/constants/events';
import {keyboard, KeyboardGestureArea} from '@/platform/keyboard';
import {startDetached} from '@/utils/detached';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useBackKey} from '@/utils/hooks/use_back_key';

import {isEmojiPickerActive} from './context';
import {CustomEmojiPicker} from './custom_emoji_picker';
import {useKeyboardState} from './state';

type Props = {
  /** The composer, and whatever stands on it. */
  children: ReactNode;
  renderList: () => ReactNode;
  textInputNativeID: string;
  /** The style of the view around the list. */
  containerStyle?: StyleProp<ViewStyle>;
};

/** A list of messages, under it a composer that rises with the keyboard, and under that the emoji picker. */
export function KeyboardAwarePostDraftContainer({children, renderList, textInputNativeID, containerStyle}: Props) {
  const {stateContext, showInputAccessoryView, setPostInputContainerHeight} = useKeyboardState();
  const {postInputTranslateY} = stateContext;
  const lift = useAnimatedStyle(() => ({transform: [{translateY: -postInputTranslateY.get()}]}));
  useClosingFromOutside();

  const column = (
    <View style={styles.column}>
      <View style={[styles.list, containerStyle]}>{renderList()}</View>
      <Animated.View
        style={isEdgeToEdge ? [styles.atBottom, lift] : styles.composer}
        onLayout={({nativeEvent}) => setPostInputContainerHeight(Math.round(nativeEvent.layout.height))}
      >
        {children}
      </Animated.View>
      {showInputAccessoryView && <CustomEmojiPicker style={isEdgeToEdge && styles.atBottom} />}
    </View>
  );

  return isEdgeToEdge ? (
    <KeyboardGestureArea textInputNativeID={textInputNativeID}>{column}</KeyboardGestureArea>
  ) : (
    column
  );
}

function useClosingFromOutside() {
  const {showInputAccessoryView, stateContext, closeInputAccessoryView} = useKeyboardState();

  useAppEvent(Events.CLOSE_INPUT_ACCESSORY_VIEW, () => startDetached(closeInputAccessoryView(), 'Closing the picker'));

  useBackKey(() => {
    const isOpen = isEmojiPickerActive(stateContext);
    startDetached(closeInputAccessoryView(), 'Closing the picker');
    return isOpen;
  }, showInputAccessoryView);

  useEffect(
    () => () => {
      if (keyboard.isVisible()) {
        startDetached(keyboard.dismiss(), 'Dismissing the keyboard');
      }
    },
    [],
  );
}

const styles = StyleSheet.create({
  column: {flex: 1, justifyContent: 'flex-end'},
  list: {flex: 1},
  composer: {flexShrink: 1},
  atBottom: {position: 'absolute', left: 0, right: 0, bottom: 0},
});
