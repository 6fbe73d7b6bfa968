import {memo} from 'react';
import {StyleSheet, View} from 'react-native';

import {fileToGalleryItem} from '@/components/gallery/items';
import {openGalleryAtIndex} from '@/components/gallery/open';
import {useServerUrl} from '@/database/server_context';
import {useIsTablet} from '@/platform/device';
import type {FileInfo} from '@/types/file';
import {getViewPortWidth} from '@/utils/images';

import {File} from './file';
import type {FileRules} from './open_file';
import {useImageAttachments} from './use_image_attachments';

const MAX_VISIBLE_ROW_IMAGES = 4;

type Props = {
  postId: string;
  location: string;
  filesInfo: readonly FileInfo[];
  rules: FileRules;
  postProps?: Record<string, unknown>;
  isReplyPost?: boolean;
  /** The width of the post's body, where the caller has measured it. */
  layoutWidth?: number;
  failed?: boolean;
  isPermalinkPreview?: boolean;
};

/** A post's attachments: its pictures in one row, and below them a card for each other file. */
export const Files = memo(function Files({
  postId,
  location,
  filesInfo,
  rules: {canDownloadFiles, enableSecureFilePreview},
  postProps,
  isReplyPost = false,
  layoutWidth,
  failed,
  isPermalinkPreview,
}: Props) {
  const serverUrl = useServerUrl();
  const isTablet = useIsTablet();
  const {images, nonImages} = useImageAttachments(filesInfo);
  const galleryIdentifier = `${postId}-fileAttachments-${location}`;
  const width = layoutWidth || getViewPortWidth(isReplyPost, isTablet) - 6;

  const onPress = (index: number) => {
    const items = [...images, ...nonImages].map((file) => fileToGalleryItem(file, file.user_id, postProps));
    openGalleryAtIndex(serverUrl, galleryIdentifier, index, items);
  };
  const shared = {galleryIdentifier, canDownloadFiles, enableSecureFilePreview, onPress, wrapperWidth: width};
  return (
    <View
      style={[styles.files, !isPermalinkPreview && styles.spaced, failed && styles.failed]}
      testID='files-container'
    >
      {images.length > 0 && (
        <View style={[styles.row, {maxWidth: width}]} testID='image-row'>
          {images.slice(0, MAX_VISIBLE_ROW_IMAGES).map((file, index) => (
            <View key={file.id ?? file.clientId} style={styles.picture} testID={`${file.id}-file-container`}>
              <File
                {...shared}
                file={file}
                index={index}
                isSingleImage={images.length === 1}
                nonVisibleImagesCount={
                  index === MAX_VISIBLE_ROW_IMAGES - 1 ? images.length - MAX_VISIBLE_ROW_IMAGES : 0
                }
              />
            </View>
          ))}
        </View>
      )}
      {nonImages.map((file, index) => (
        <View key={file.id ?? file.clientId} style={{maxWidth: width}} testID={`${file.id}-file-container`}>
          <File {...shared} file={file} index={images.length + index} />
        </View>
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  files: {gap: 10},
  spaced: {marginTop: 4},
  failed: {opacity: 0.5},
  row: {flexDirection: 'row', gap: 8},
  picture: {flex: 1},
});
