import {useState} from 'react';
import {StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';

import {SearchBar} from '@/components/search/search_bar';
import {SEARCH_INPUT_HEIGHT} from '@/constants/view';
import {device} from '@/platform/device';

import type {OnEmojiPress} from './cells';
import {SkinSelector, SkinToneButton} from './skin_tone';
import {findEmojis, type PickerState} from './use_picker';

type Props = {
  picker: PickerState;
  onEmojiPress: OnEmojiPress;
  onSearchFocusChange: (isFocused: boolean) => void;
  style?: StyleProp<ViewStyle>;
};

/** The search field and the hand that shows the skin tone, or in their place the choice of a tone. */
export function PickerHeader({picker, onEmojiPress, onSearchFocusChange, style}: Props) {
  const {stored, text, changeText} = picker;
  const [isSearching, setIsSearching] = useState(false);
  const [isChoosingTone, setIsChoosingTone] = useState(false);
  const skinTone = stored?.skinTone ?? 'default';
  // With a mouse, the field has the focus from the start.
  const showsTone = !isSearching || device.hasMouse();

  function changeFocus(isFocused: boolean) {
    setIsSearching(isFocused);
    onSearchFocusChange(isFocused);
  }

  function pickFirst() {
    const name = findEmojis(picker).at(0);
    if (picker.term && name && device.hasMouse()) {
      onEmojiPress(name);
    }
  }

  return (
    <View style={style}>
      {isChoosingTone ? (
        <SkinSelector selected={skinTone} onDone={() => setIsChoosingTone(false)} style={styles.row} />
      ) : (
        <View style={styles.row}>
          <SearchBar
            // The panel has the focus instead. A focused field would scroll the panel while that is still moving in.
            autoFocus={false}
            value={text}
            onChangeText={changeText}
            onSubmitEditing={pickFirst}
            onCancel={() => changeText('')}
            onFocus={() => changeFocus(true)}
            onBlur={() => changeFocus(false)}
            containerStyle={styles.field}
            testID='emoji_picker.search_bar'
          />
          {showsTone && <SkinToneButton skinTone={skinTone} onPress={() => setIsChoosingTone(true)} />}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {height: SEARCH_INPUT_HEIGHT, flexDirection: 'row', alignItems: 'center', gap: 8},
  field: {flex: 1},
});
