import {Text, View} from 'react-native';

import {useDownloadFileAndPreview} from '@/components/files/use_download_and_preview';
import {useGalleryItem} from '@/components/gallery/group';
import {useOpenLink} from '@/components/markdown/inline/link';
import {PressArea} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {ProgressBar} from '@/components/states/progress_bar';
import {BOOKMARKS_BAR_HEIGHT} from '@/constants/view';
import {useRecord} from '@/database/hooks';
import type {ChannelBookmarkModel} from '@/database/models/channel_bookmark';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {FileInfo} from '@/types/file';
import {isDocument} from '@/utils/file/kinds';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {BookmarkIcon} from './icon';
import {openBookmarkOptions} from './options';
import type {BookmarkRights} from './rights';

type Props = {
  bookmark: ChannelBookmarkModel;
  file?: FileInfo;
  rights: BookmarkRights;
  galleryIdentifier: string;
  /** The position of the bookmark's file among all files of the bar. */
  index: number;
  openGallery: (index: number) => void;
};

/** A press follows a link, fetches and opens a document, or shows any other file in the gallery. */
export function ChannelBookmark({file, rights, galleryIdentifier, index, openGallery, ...props}: Props) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const bookmark = useRecord(props.bookmark);
  const openLink = useOpenLink();
  const {downloading, progress, toggleDownloadAndPreview} = useDownloadFileAndPreview(rights);
  const open = usePreventDoubleTap(() =>
    bookmark.linkUrl ? openLink(bookmark.linkUrl, bookmark.displayName) : openGallery(index),
  );
  const {ref, onGestureEvent} = useGalleryItem(galleryIdentifier, index, open);
  const openOptions = () => openBookmarkOptions({bookmark, file}, rights);

  return (
    <PressArea
      ref={ref}
      onPress={() => (file && isDocument(file) ? toggleDownloadAndPreview(file) : onGestureEvent())}
      onLongPress={openOptions}
      accessibilityLabel={bookmark.displayName}
      style={usePressableOpacityStyle(styles.item)}
      testID={`channel_bookmark.${bookmark.id}`}
    >
      <View style={styles.icon}>
        <BookmarkIcon emoji={bookmark.emoji} file={file} imageUrl={bookmark.imageUrl} />
        {downloading && (
          <View style={styles.progress}>
            <ProgressBar progress={progress} color={theme.buttonBg} />
          </View>
        )}
      </View>
      <Text numberOfLines={1} style={styles.title}>
        {bookmark.displayName}
      </Text>
    </PressArea>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  item: {height: BOOKMARKS_BAR_HEIGHT, maxWidth: 260, flexDirection: 'row', alignItems: 'center', gap: 6},
  icon: {width: 24, height: 24, alignItems: 'center', justifyContent: 'center'},
  progress: {position: 'absolute', left: 0, right: 0, bottom: -4},
  title: {...typography('Body', 100, 'SemiBold'), flexShrink: 1, color: theme.centerChannelColor},
}));
