import {useRef} from 'react';
import {useIntl} from 'react-intl';
import {FlatList, View} from 'react-native';

import {KeepFocus} from '@/platform/composer_input';
import {device} from '@/platform/device';
import {enterPanel} from '@/platform/focus';
import {useKeyboardHeight} from '@/platform/keyboard';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {getEmojiFirstAlias} from '@/utils/emoji/names';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {unique} from '@/utils/lists';

import {FormattedText} from '../formatted_text';
import {BarButton, EmojiCategoryBar} from './category_bar';
import {type OnEmojiPress, TouchableEmoji} from './cells';
import {PickerHeader} from './header';
import {EmojiSectionList} from './section_list';
import {type PickerState, usePicker, useSearchResults} from './use_picker';

type Props = {
  onEmojiPress: OnEmojiPress;
  onKeyboardPress: () => void;
  onDeletePress: () => void;
  isEmojiSearchFocused: boolean;
  setIsEmojiSearchFocused: (isFocused: boolean) => void;
  testID?: string;
};

/** The picker that stands in the keyboard's place. */
export function EmojiPicker({onEmojiPress, isEmojiSearchFocused, ...props}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const picker = usePicker();
  const panel = useRef<View>(null);
  useDidMount(() => enterPanel(panel.current));
  // Without a mouse, the search brings up a keyboard, which leaves no room for the sections.
  const showsResults = picker.term || (isEmojiSearchFocused && !device.hasMouse());
  return (
    <View ref={panel} style={styles.picker} testID={props.testID}>
      <PickerHeader
        picker={picker}
        onEmojiPress={onEmojiPress}
        onSearchFocusChange={props.setIsEmojiSearchFocused}
        style={styles.header}
      />
      {showsResults ? (
        <Results picker={picker} onEmojiPress={onEmojiPress} />
      ) : (
        <>
          <View style={styles.sections}>
            <EmojiSectionList picker={picker} onEmojiPress={onEmojiPress} />
          </View>
          <EmojiCategoryBar
            sections={picker.sections}
            currentKey={picker.currentKey}
            onSelect={picker.jumpTo}
            before={
              <BarButton
                icon='keyboard-outline'
                label={intl.formatMessage({id: 'emoji_picker.keyboard', defaultMessage: 'Show keyboard'})}
                onPress={props.onKeyboardPress}
              />
            }
            after={
              <BarButton
                icon='backspace-outline'
                label={intl.formatMessage({id: 'emoji_picker.delete', defaultMessage: 'Delete last character'})}
                onPress={props.onDeletePress}
              />
            }
          />
        </>
      )}
    </View>
  );
}

/** The emoji that match the search. While a keyboard shows on the screen, there is room for only one row. */
function Results({picker, onEmojiPress}: {picker: PickerState; onEmojiPress: OnEmojiPress}) {
  const styles = getStyles(useTheme());
  // No names are shown here: an emoji that has two would stand there twice.
  const names = unique(useSearchResults(picker).map(getEmojiFirstAlias));
  const isOneRow = useKeyboardHeight() > 0;
  const columns = isOneRow ? 1 : picker.perRow;
  const cell = isOneRow ? styles.inRow : ({width: `${100 / columns}%`, height: styles.inRow.height} as const);
  if (names.length === 0) {
    return <FormattedText id='custom_emoji_picker.search.no_results' defaultMessage='No results' style={styles.none} />;
  }
  return (
    <KeepFocus style={styles.results}>
      <FlatList
        key={columns}
        horizontal={isOneRow}
        numColumns={columns}
        data={names}
        keyExtractor={(name) => name}
        renderItem={({item}) => <TouchableEmoji name={item} onPress={() => onEmojiPress(item)} style={cell} />}
        initialNumToRender={isOneRow ? 30 : 6}
        windowSize={3}
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps='handled'
      />
    </KeepFocus>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  picker: {flex: 1},
  header: {
    paddingVertical: 5,
    paddingHorizontal: 12,
    borderTopWidth: 1,
    borderBottomWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  sections: {flex: 1, paddingHorizontal: 12},
  results: {flex: 1, paddingVertical: 4, paddingHorizontal: 12},
  inRow: {width: 46, height: 46},
  none: {
    ...typography('Body', 100),
    padding: 14,
    textAlign: 'center',
    color: dimmedColor(theme),
  },
}));
