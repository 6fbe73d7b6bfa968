import {FlashList, type FlashListProps} from '@shopify/flash-list';
import {useCallback, useMemo} from 'react';

import {Loading} from '@/components/states/loading';
import {RecycledCell} from '@/platform/lists';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';

import {EmojiRow, type OnEmojiPress, SectionHeader} from './cells';
import type {EmojiListItem} from './sections';
import {useCustomEmojiPages} from './use_custom_pages';
import type {PickerState} from './use_picker';

type Props = Pick<FlashListProps<EmojiListItem>, 'renderScrollComponent'> & {
  picker: PickerState;
  onEmojiPress: OnEmojiPress;
};

/** All emoji by category, with the title of the one that is being read pinned to the top. */
export function EmojiSectionList(props: Props) {
  const {stored} = props.picker;
  return (
    stored && <Sections {...props} hasCustom={stored.customEmojisEnabled} customCount={stored.customEmojis.length} />
  );
}

function Sections({
  picker,
  onEmojiPress,
  hasCustom,
  customCount,
  ...list
}: Props & {hasCustom: boolean; customCount: number}) {
  const {items, perRow, defaultImage, listRef, onTitlePinned} = picker;
  const {isLoading, loadMore} = useCustomEmojiPages(customCount);
  const titlePositions = useMemo(() => items.flatMap(({type}, index) => (type === 'section' ? [index] : [])), [items]);
  const pick = useLatestCallback(onEmojiPress);
  const renderItem = useCallback(
    ({item}: {item: EmojiListItem}) =>
      item.type === 'section' ? (
        <SectionHeader section={item} />
      ) : (
        <EmojiRow names={item.names} perRow={perRow} defaultImage={defaultImage} onEmojiPress={pick} />
      ),
    [perRow, defaultImage, pick],
  );

  // In a sheet the list reports its end once before it has a height.
  function reachEnd() {
    if (hasCustom && listRef.current?.getAbsoluteLastScrollOffset()) {
      loadMore();
    }
  }

  return (
    <FlashList
      {...list}
      ref={listRef}
      data={items}
      renderItem={renderItem}
      keyExtractor={({key}) => key}
      getItemType={({type}) => type}
      CellRendererComponent={RecycledCell}
      stickyHeaderIndices={titlePositions}
      onChangeStickyIndex={onTitlePinned}
      onEndReached={reachEnd}
      onEndReachedThreshold={0.5}
      ListFooterComponent={isLoading ? <Loading themeColor='centerChannelColor' /> : null}
      keyboardShouldPersistTaps='handled'
      testID='emoji_picker.sections'
    />
  );
}
