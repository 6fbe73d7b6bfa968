import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {ScrollView} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';

import {SelectedChip} from '@/components/chips/selected_chip';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {SearchBar} from '@/components/search/search_bar';
import {LIST_COLUMN} from '@/constants/view';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import {keyOf, nameOf, type Picks} from './use_picks';

type Props = {term: string; onTermChange: (term: string) => void; picks: Picks; children: ReactNode};

/** What stands around each list: the search field, and for a multi-select its picks and the Done button. */
export function SelectorFrame({term, onTermChange, picks, children}: Props) {
  const styles = getStyles(useTheme());
  useHeaderButton({
    text: useIntl().formatMessage({id: 'integration_selector.multiselect.submit', defaultMessage: 'Done'}),
    onPress: picks.submit,
    hidden: !picks.isMultiselect,
    testID: 'integration_selector.multiselect.submit.button',
  });
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={styles.screen} testID='integration_selector.screen'>
      <SearchBar
        value={term}
        onChangeText={onTermChange}
        onCancel={() => onTermChange('')}
        containerStyle={styles.field}
        testID='selector.search_bar'
      />
      {picks.items.length > 0 && (
        <ScrollView style={styles.strip} contentContainerStyle={styles.chips} keyboardShouldPersistTaps='always'>
          {picks.items.map((item) => (
            <SelectedChip key={keyOf(item)} id={keyOf(item)} text={nameOf(item)} onRemove={() => picks.press(item)} />
          ))}
        </ScrollView>
      )}
      {children}
    </SafeAreaView>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  screen: {...LIST_COLUMN, backgroundColor: theme.centerChannelBg},
  field: {margin: 12},
  strip: {
    flexGrow: 0,
    flexShrink: 0,
    maxHeight: 100,
    borderBottomWidth: 1,
    borderColor: changeOpacity(theme.centerChannelColor, 0.12),
  },
  chips: {flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingHorizontal: 12, paddingBottom: 12},
}));
