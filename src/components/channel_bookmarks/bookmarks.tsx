import {LinearGradient} from 'expo-linear-gradient';
import {useState} from 'react';
import {ScrollView, StyleSheet, View} from 'react-native';

import {useChannelBookmarkFiles} from '@/components/files/use_bookmark_files';
import {fileToGalleryItem} from '@/components/gallery/items';
import {openGalleryAtIndex} from '@/components/gallery/open';
import {BOOKMARKS_BAR_HEIGHT} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import type {ChannelBookmarkModel} from '@/database/models/channel_bookmark';
import {observeBookmarks} from '@/database/queries/bookmark';
import {useServer, useServerUrl} from '@/database/server_context';
import {device} from '@/platform/device';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';

import {AddBookmark} from './add_bookmark';
import {ChannelBookmark} from './bookmark';
import {type BookmarkRights, useBookmarkRights} from './rights';

/** The edge of the list fades only if more than this much lies beyond it. */
const OVERHANG = 10;

/** The row of a channel's bookmarks. Without any it is only the button that adds one, or nothing. */
export function ChannelBookmarks({channelId}: {channelId: string}) {
  const {database} = useServer();
  const bookmarks = useObserved(() => observeBookmarks(database, channelId), [database, channelId]);
  const rights = useBookmarkRights(channelId);
  if (!bookmarks || !rights || (bookmarks.length === 0 && !rights.canAdd)) {
    return null;
  }
  return (
    <View style={styles.row} testID='channel_bookmarks'>
      {bookmarks.length > 0 && <List channelId={channelId} bookmarks={bookmarks} rights={rights} />}
      {rights.canAdd && <AddBookmark channelId={channelId} bookmarksCount={bookmarks.length} />}
    </View>
  );
}

type ListProps = {channelId: string; bookmarks: ChannelBookmarkModel[]; rights: BookmarkRights};

function List({channelId, bookmarks, rights}: ListProps) {
  const serverUrl = useServerUrl();
  const {centerChannelBg} = useTheme();
  const files = useChannelBookmarkFiles(bookmarks);
  const [width = 0, measure] = useMeasuredSize('width');
  const [contentWidth, setContentWidth] = useState(0);
  const [offset, setOffset] = useState(0);
  const galleryIdentifier = `${channelId}-bookmarks`;

  function openGallery(index: number) {
    if (index >= 0) {
      const items = files.map((file) => fileToGalleryItem(file, file.user_id));
      openGalleryAtIndex(serverUrl, galleryIdentifier, index, items);
    }
  }

  return (
    <View style={styles.list} onLayout={measure}>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={device.hasMouse()}
        contentContainerStyle={styles.items}
        onContentSizeChange={setContentWidth}
        onScroll={({nativeEvent}) => setOffset(nativeEvent.contentOffset.x)}
        scrollEventThrottle={100}
      >
        {bookmarks.map((bookmark) => {
          const index = files.findIndex(({id}) => id === bookmark.fileId);
          return (
            <ChannelBookmark
              key={bookmark.id}
              bookmark={bookmark}
              file={files[index]}
              rights={rights}
              galleryIdentifier={galleryIdentifier}
              index={index}
              openGallery={openGallery}
            />
          );
        })}
      </ScrollView>
      {contentWidth - width - offset > OVERHANG && (
        <LinearGradient
          colors={[changeOpacity(centerChannelBg, 0), centerChannelBg]}
          start={[0, 0]}
          end={[1, 0]}
          style={styles.fade}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {height: BOOKMARKS_BAR_HEIGHT, flexDirection: 'row', alignItems: 'center', gap: 8},
  list: {flex: 1},
  items: {gap: 20},
  fade: {position: 'absolute', top: 0, right: 0, bottom: 0, width: 36, pointerEvents: 'none'},
});
