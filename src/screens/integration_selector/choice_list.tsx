import {type MessageDescriptor, useIntl} from 'react-intl';
import {FlatList, Text} from 'react-native';

import {SelectionMark} from '@/components/forms/selection_mark';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {LoadFailed} from '@/components/states/load_failed';
import {VimbraIcon} from '@/components/vimbra_icon';
import {General} from '@/constants/general';
import type {SelectorOption} from '@/managers/navigation/callbacks';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {RawChannel} from '@/types/channel';

import {keyOf, nameOf, type Picks} from './use_picks';

type Choice = RawChannel | SelectorOption;

type Props = {
  items: readonly Choice[];
  picks: Picks;
  isLoading: boolean;
  loadingText: MessageDescriptor;
  onEndReached?: () => void;
  /** Given when the last request has failed. */
  retry?: () => void;
  testID: string;
};

export function ChoiceList({items, picks, isLoading, loadingText, onEndReached, retry, testID}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  if (retry && !isLoading && items.length === 0) {
    return <LoadFailed onRetry={retry} />;
  }
  const noResults = intl.formatMessage({id: 'mobile.custom_list.no_results', defaultMessage: 'No Results'});
  const note = isLoading ? intl.formatMessage(loadingText) : items.length === 0 && noResults;
  return (
    <FlatList
      data={items}
      renderItem={({item}) => <Row item={item} picks={picks} testID={`${testID}.${keyOf(item)}`} />}
      // Two options may have the same value.
      keyExtractor={(item, index) => `${index} ${keyOf(item)}`}
      onEndReached={onEndReached}
      ListFooterComponent={note ? <Text style={styles.note}>{note}</Text> : null}
      keyboardShouldPersistTaps='always'
      keyboardDismissMode='on-drag'
      initialNumToRender={15}
      maxToRenderPerBatch={16}
      testID={testID}
    />
  );
}

function Row({item, picks, testID}: {item: Choice; picks: Picks; testID: string}) {
  const styles = getStyles(useTheme());
  const isPicked = picks.keys.has(keyOf(item));
  return (
    <TouchFeedback
      {...(picks.isMultiselect && {role: 'checkbox', 'aria-checked': isPicked})}
      type='native'
      onPress={() => picks.press(item)}
      style={styles.row}
      testID={testID}
    >
      {'display_name' in item && <VimbraIcon name={getIconForChannel(item)} style={styles.icon} />}
      <Text numberOfLines={2} style={styles.name} testID={`${testID}.display_name`}>
        {nameOf(item)}
      </Text>
      {picks.isMultiselect && <SelectionMark selected={isPicked} />}
    </TouchFeedback>
  );
}

function getIconForChannel({delete_at: deleteAt, shared, type}: RawChannel) {
  if (deleteAt) {
    return 'archive-outline';
  }
  if (shared) {
    return 'circle-multiple-outline';
  }
  return type === General.PRIVATE_CHANNEL ? 'lock-outline' : 'globe';
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16},
  icon: {fontSize: 20, color: dimmedColor(theme)},
  name: {...typography('Body', 200), flex: 1, color: theme.centerChannelColor},
  note: {
    ...typography('Body', 200),
    padding: 24,
    textAlign: 'center',
    color: dimmedColor(theme),
  },
}));
