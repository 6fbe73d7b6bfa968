import {StyleSheet, Text, View} from 'react-native';
import Animated from 'react-native-reanimated';

import {useGalleryItem} from '@/components/gallery/group';
import {PressArea} from '@/components/press/press_area';
import {useServerUrl} from '@/database/server_context';
import {typography} from '@/theme/typography';
import {isAudio, isDocument, isImage, isVideo} from '@/utils/file/kinds';

import {AudioFile} from './audio_file';
import {isRejected} from './display_uri';
import {DocumentFile} from './document_file';
import {FileCard, type FileCardOptions} from './file_card';
import {FileIcon} from './file_icon';
import {ImageFile} from './image_file';
import type {FileRules} from './open_file';
import {PostedUploadProgress} from './upload_progress';
import {VideoFile} from './video_file';

type Props = FileCardOptions &
  FileRules & {
    galleryIdentifier: string;
    /** The file's place in its gallery, with which `onPress` is called. */
    index: number;
    onPress: (index: number) => void;
    /** A picture too is drawn as a card. */
    asCard?: boolean;
    isSingleImage?: boolean;
    /** How many more pictures this one stands for. */
    nonVisibleImagesCount?: number;
    wrapperWidth?: number;
  };

/** One attachment: a thumbnail for a picture or a video, a player for a sound, a card for anything else. */
export function File({
  galleryIdentifier,
  index,
  onPress,
  asCard,
  isSingleImage,
  nonVisibleImagesCount = 0,
  wrapperWidth = 300,
  ...card
}: Props) {
  const serverUrl = useServerUrl();
  const {file, isPressDisabled} = card;
  const gallery = useGalleryItem(galleryIdentifier, index, () => onPress(index));
  const plainCard = <FileCard {...card} icon={<FileIcon file={file} />} onPress={gallery.onGestureEvent} />;
  if (isRejected(serverUrl, file)) {
    return plainCard;
  }
  if (isAudio(file) && !asCard) {
    return <AudioFile {...card} />;
  }
  if (!isImage(file) && !isVideo(file)) {
    // A file without a known viewer opens in the gallery, where it can be saved or shared.
    return isDocument(file) ? <DocumentFile {...card} /> : plainCard;
  }

  const thumbnail = (
    <Animated.View style={[gallery.styles, asCard && styles.cardThumbnail]}>
      {isVideo(file) ? (
        <VideoFile file={file} isSingleImage={isSingleImage} wrapperWidth={wrapperWidth} />
      ) : (
        <ImageFile
          file={file}
          forwardRef={gallery.ref}
          isPosted
          isSingleImage={isSingleImage}
          wrapperWidth={wrapperWidth}
        />
      )}
      {nonVisibleImagesCount > 0 && <ImageFileOverlay value={nonVisibleImagesCount} />}
      {!asCard && <PostedUploadProgress fileId={file.id} />}
    </Animated.View>
  );
  return asCard ? (
    <FileCard {...card} icon={thumbnail} onPress={gallery.onGestureEvent} />
  ) : (
    <PressArea
      onPress={gallery.onGestureEvent}
      disabled={isPressDisabled}
      style={[styles.picture, isSingleImage && styles.single]}
      accessibilityLabel={file.name}
      testID={`${file.id}-file`}
    >
      {thumbnail}
    </PressArea>
  );
}

function ImageFileOverlay({value}: {value: number}) {
  return (
    <View style={styles.overlay}>
      <Text style={styles.count}>{`+${value}`}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  // The picture would cover a focus ring inside it.
  picture: {outlineOffset: 1},
  single: {alignSelf: 'flex-start'},
  cardThumbnail: {width: 40, height: 40, margin: 4},
  overlay: {
    position: 'absolute',
    inset: 0,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 5,
    backgroundColor: 'rgba(0, 0, 0, 0.6)',
  },
  count: {...typography('Body', 600), color: '#FFF'},
});
