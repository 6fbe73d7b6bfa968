import {useEffect, useRef} from 'react';
import {ScrollView} from 'react-native';
import Animated, {FadeIn, FadeOut, useAnimatedStyle, withTiming} from 'react-native-reanimated';

import {fileToGalleryItem} from '@/components/gallery/items';
import {openGalleryAtIndex} from '@/components/gallery/open';
import {ALERT} from '@/constants/live_region';
import {useServerUrl} from '@/database/server_context';
import {failInterruptedUploads, isInterrupted} from '@/managers/draft_uploads';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {FileInfo} from '@/types/file';
import {startDetached} from '@/utils/detached';

import {type EditedFiles, UploadItemWrapper} from './upload_item_wrapper';

/** The files take 80 points, and a scrollbar the rest. */
const MAX_STRIP_HEIGHT = 100;
const ERROR_FADE_MS = 150;

type Props = {
  currentUserId: string;
  channelId: string;
  rootId: string;
  files: readonly FileInfo[];
  edited?: EditedFiles;
  uploadFileError?: string | null;
};

/** The strip of a draft's attachments, and below it what went wrong with them. */
export function Uploads({currentUserId, channelId, rootId, files, edited, uploadFileError}: Props) {
  const styles = getStyles(useTheme());
  const serverUrl = useServerUrl();
  const isEditMode = Boolean(edited);
  const galleryIdentifier = `${channelId}-uploadedItems-${rootId}`;
  const maxHeight = files.length > 0 ? MAX_STRIP_HEIGHT : 0;
  const growing = useAnimatedStyle(() => ({maxHeight: withTiming(maxHeight)}));

  useEffect(() => {
    if (!isEditMode && files.some(isInterrupted)) {
      startDetached(failInterruptedUploads(serverUrl, channelId, rootId), 'Marking interrupted uploads');
    }
  }, [isEditMode, files, serverUrl, channelId, rootId]);

  // Scrolls to a file that was just attached, which would otherwise be out of sight with its remove button.
  const strip = useRef<ScrollView>(null);
  const shownCount = useRef(files.length);
  const followNewest = () => {
    if (files.length > shownCount.current) {
      strip.current?.scrollToEnd();
    }
    shownCount.current = files.length;
  };

  const uploaded = files.filter(({id}) => id);
  const openGallery = (file: FileInfo) => {
    const items = uploaded.map((each) => fileToGalleryItem(each, currentUserId));
    openGalleryAtIndex(serverUrl, galleryIdentifier, uploaded.indexOf(file), items, {hideActions: true});
  };
  return (
    <>
      <Animated.View style={[styles.strip, growing]} testID='uploads'>
        <ScrollView
          ref={strip}
          horizontal
          keyboardShouldPersistTaps='handled'
          contentContainerStyle={styles.row}
          onContentSizeChange={followNewest}
        >
          {files.map((file) => (
            <UploadItemWrapper
              key={file.clientId ?? file.id}
              channelId={channelId}
              rootId={rootId}
              file={file}
              edited={edited}
              galleryIdentifier={galleryIdentifier}
              index={uploaded.indexOf(file)}
              openGallery={openGallery}
            />
          ))}
        </ScrollView>
      </Animated.View>
      {Boolean(uploadFileError) && (
        <Animated.Text
          {...ALERT}
          entering={FadeIn.duration(ERROR_FADE_MS)}
          exiting={FadeOut.duration(ERROR_FADE_MS)}
          style={styles.error}
        >
          {uploadFileError}
        </Animated.Text>
      )}
    </>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  strip: {flexShrink: 1, overflow: 'hidden'},
  row: {gap: 16, height: 80, paddingTop: 11, paddingLeft: 12, paddingRight: 20},
  error: {...typography('Body', 75), marginHorizontal: 12, marginVertical: 4, color: theme.errorTextColor},
}));
