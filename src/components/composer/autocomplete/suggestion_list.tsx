import {type ReactNode, useEffect, useRef} from 'react';
import {useIntl} from 'react-intl';
import {FlatList, View} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {aroundText} from '@/constants/view';
import {LIST_ROLE} from '@/platform/composer_input';
import {dropSecondPress} from '@/platform/focus';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import {AutocompleteSectionHeader} from './rows';
import type {Section} from './suggestion';
import {rowId} from './use_active_row';

type Props = {sections: Section[]; listId: string; activeId: string | undefined};

/** A row without `take` is a section's header. */
type Row = {id: string; view: ReactNode; offset: number; length: number; take?: () => void};

const HEADER_HEIGHT = aroundText(32);
const ROW_HEIGHT = aroundText(40);
const TALL_ROW_HEIGHT = aroundText(52);

export function SuggestionList({sections, listId, activeId}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const list = useRef<FlatList<Row>>(null);
  const rows = layOut(sections, listId);

  const activeIndex = rows.findIndex(({id}) => id === activeId);
  useEffect(() => {
    // A list that has just opened does not know its height yet, so it cannot centre its first rows.
    if (activeIndex > 1) {
      list.current?.scrollToIndex({index: activeIndex, viewPosition: 0.5, animated: false});
    } else {
      list.current?.scrollToOffset({offset: 0, animated: false});
    }
  }, [activeIndex, activeId]);

  function renderRow({item: {id, view, length, take}}: {item: Row}) {
    const style = [styles.row, {height: length}, id === activeId && styles.active];
    return take ? (
      <TouchFeedback
        type='native'
        role='option'
        aria-selected={id === activeId}
        id={id}
        tabIndex={-1}
        onPress={() => {
          dropSecondPress();
          take();
        }}
        style={style}
      >
        {view}
      </TouchFeedback>
    ) : (
      <View style={style}>{view}</View>
    );
  }

  return (
    <FlatList
      ref={list}
      data={rows}
      renderItem={renderRow}
      getItemLayout={(_, index) => ({index, offset: rows[index].offset, length: rows[index].length})}
      windowSize={5}
      keyboardShouldPersistTaps='always'
      nestedScrollEnabled
      id={listId}
      role={LIST_ROLE}
      aria-label={intl.formatMessage({id: 'suggestion.list', defaultMessage: 'Suggestions'})}
      testID={sections[0].testID ?? 'autocomplete.list'}
    />
  );
}

function layOut(sections: Section[], listId: string): Row[] {
  const rows: Row[] = [];
  let offset = 0;
  function add(row: Omit<Row, 'offset'>) {
    rows.push({...row, offset});
    offset += row.length;
  }

  for (const section of sections) {
    const {key, title, isLoading} = section;
    if (title) {
      add({id: key, view: <AutocompleteSectionHeader title={title} isLoading={isLoading} />, length: HEADER_HEIGHT});
    }
    for (const suggestion of section.suggestions) {
      const {view, take, isTall} = suggestion;
      add({id: rowId(listId, section, suggestion), view, take, length: isTall ? TALL_ROW_HEIGHT : ROW_HEIGHT});
    }
  }
  return rows;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {justifyContent: 'center', paddingHorizontal: 16},
  active: {backgroundColor: changeOpacity(theme.buttonBg, 0.12)},
}));
