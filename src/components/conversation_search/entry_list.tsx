import {type ReactElement, useEffect, useRef} from 'react';
import {useIntl} from 'react-intl';
import {FlatList} from 'react-native';

import {ChannelItem} from '@/components/channel_row';
import {ThreadsButton} from '@/components/channel_row/threads_button';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {UserItem} from '@/components/user/user_item';
import {useObserved} from '@/database/hooks';
import {useServer} from '@/database/server_context';
import {LIST_ROLE} from '@/platform/composer_input';
import {useKeyboardHeight} from '@/platform/keyboard';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';

import type {Entry} from './entries';
import {observeJoinedTeamIds} from './stored_matches';
import {rowId} from './use_arrow_keys';

type Props = {
  entries: Entry[];
  listId: string;
  markedIndex?: number;
  onPress: (entry: Entry) => void;
  empty?: ReactElement;
};

export function EntryList({entries, listId, markedIndex, onPress, empty}: Props) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {database} = useServer();
  const teamCount = useObserved(() => observeJoinedTeamIds(database), [database])?.size ?? 0;
  const list = useRef<FlatList<Entry>>(null);

  useEffect(() => {
    if (markedIndex !== undefined) {
      list.current?.scrollToIndex({index: markedIndex, viewPosition: 0.5, animated: false});
    }
  }, [markedIndex]);

  return (
    <FlatList
      ref={list}
      data={entries}
      renderItem={({item, index}) => (
        <TouchFeedback
          litOnHover
          role='option'
          aria-selected={index === markedIndex}
          id={rowId(listId, item)}
          onPress={() => onPress(item)}
          style={[styles.row, index === markedIndex && styles.marked]}
        >
          <EntryRow entry={item} showTeamName={teamCount > 1} />
        </TouchFeedback>
      )}
      initialNumToRender={entries.length || 1}
      onScrollToIndexFailed={() => list.current?.scrollToOffset({offset: 0, animated: false})}
      ListEmptyComponent={empty}
      keyboardShouldPersistTaps='handled'
      style={{marginBottom: useKeyboardHeight()}}
      contentContainerStyle={styles.content}
      id={listId}
      role={entries.length > 0 ? LIST_ROLE : undefined}
      aria-label={intl.formatMessage({id: 'suggestion.list', defaultMessage: 'Suggestions'})}
      testID='find_channels.list'
    />
  );
}

function EntryRow({entry, showTeamName}: {entry: Entry; showTeamName: boolean}) {
  switch (entry.kind) {
    case 'threads':
      return <ThreadsButton onCenterBg />;
    case 'person':
      return <UserItem user={entry.user} showBadges testID='find_channels.user_item' />;
    default:
      return (
        <ChannelItem
          channel={entry.channel}
          isOnCenterBg
          shouldHighlightState
          showTeamName={showTeamName}
          testID='find_channels.channel_item'
        />
      );
  }
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  content: {flexGrow: 1, paddingHorizontal: 12, paddingBottom: 12},
  row: {paddingHorizontal: 8, borderRadius: 4},
  marked: {backgroundColor: changeOpacity(theme.buttonBg, 0.08)},
}));
