import {useBottomSheetScrollableCreator} from '@gorhom/bottom-sheet';
import {FlashList} from '@shopify/flash-list';
import {Text} from 'react-native';

import {EmojiWrapper} from '@/components/emoji';
import {Cell, type OnEmojiPress} from '@/components/emoji_picker/cells';
import {type PickerState, useSearchResults} from '@/components/emoji_picker/use_picker';
import {NoResultsWithTerm} from '@/components/states/no_results_with_term';
import {RecycledCell} from '@/platform/lists';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {spokenEmojiName} from '@/utils/emoji/names';

export function SearchResults({picker, onEmojiPress}: {picker: PickerState; onEmojiPress: OnEmojiPress}) {
  const styles = getStyles(useTheme());
  const names = useSearchResults(picker);
  const scrollable = useBottomSheetScrollableCreator();
  if (names.length === 0) {
    return <NoResultsWithTerm term={picker.term} />;
  }
  return (
    <FlashList
      key={picker.term}
      data={names}
      keyExtractor={(name) => name}
      renderItem={({item: name}) => (
        <Cell onPress={() => onEmojiPress(name)} accessibilityLabel={spokenEmojiName(name)} style={styles.row}>
          <EmojiWrapper emojiName={name} size={20} />
          <Text numberOfLines={1} style={styles.name}>{`:${name}:`}</Text>
        </Cell>
      )}
      CellRendererComponent={RecycledCell}
      renderScrollComponent={scrollable}
      keyboardShouldPersistTaps='handled'
      keyboardDismissMode='on-drag'
    />
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {
    height: 40,
    flexDirection: 'row',
    gap: 8,
    paddingHorizontal: 8,
    borderRadius: 0,
    borderBottomWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  name: {...typography('Body', 100), flex: 1, color: theme.centerChannelColor},
}));
