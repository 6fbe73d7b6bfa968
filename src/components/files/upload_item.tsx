import type {Ref} from 'react';
import {useIntl} from 'react-intl';
import {Text, View, type ViewStyle} from 'react-native';
import Animated, {type AnimatedStyle} from 'react-native-reanimated';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {VimbraIcon} from '@/components/vimbra_icon';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import type {FileInfo} from '@/types/file';
import {isImage} from '@/utils/file/kinds';
import {extractExtension} from '@/utils/file/mime';
import {getFormattedFileSize} from '@/utils/file/size';
import {readableName} from '@/utils/text';

import {FileIcon} from './file_icon';
import {ImageFile} from './image_file';
import {UploadProgress} from './upload_progress';

const THUMBNAIL_SIZE = 64;
const FILE_CONTAINER_WIDTH = 264;
const BORDER_RADIUS = 4;

type Props = {
  file: FileInfo;
  onPress?: () => void;
  /** Offered once the upload has failed. */
  onRetry?: () => void;
  loading?: boolean;
  progress?: number;
  /** Widens a card; a picture stays a square. */
  fullWidth?: boolean;
  hasError?: boolean;
  galleryStyles?: AnimatedStyle<ViewStyle>;
  forwardRef?: Ref<View>;
  testID?: string;
};

/** A file that is about to be posted, with the state of its upload. */
export function UploadItemShared({
  file,
  onPress,
  onRetry,
  loading,
  progress = 0,
  fullWidth,
  hasError,
  galleryStyles,
  forwardRef,
  testID,
}: Props) {
  const styles = getStyles(useTheme());
  const intl = useIntl();
  const name =
    readableName(file.name) || intl.formatMessage({id: 'upload_item.unknown_file', defaultMessage: 'Unknown file'});
  const isPicture = isImage(file);
  const cardWidth = fullWidth ? styles.wideCard : styles.card;
  return (
    <View style={[styles.frame, isPicture ? styles.thumbnail : cardWidth, hasError && styles.error]} testID={testID}>
      <TouchFeedback
        onPress={onPress}
        disabled={!onPress || loading || file.failed}
        accessibilityLabel={name}
        style={styles.content}
      >
        <Animated.View style={[styles.content, galleryStyles]}>
          {isPicture ? <ImageFile file={file} forwardRef={forwardRef} /> : <Description file={file} name={name} />}
        </Animated.View>
      </TouchFeedback>
      {file.failed && onRetry && <UploadRetry name={name} onPress={onRetry} />}
      {loading && !file.failed && <UploadProgress progress={progress} />}
    </View>
  );
}

function Description({file, name}: {file: FileInfo; name: string}) {
  const styles = getStyles(useTheme());
  const type = (file.extension || extractExtension(file.name)).toUpperCase();
  return (
    <View style={styles.description}>
      <FileIcon file={file} />
      <View style={styles.content}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Text numberOfLines={1} style={styles.facts}>
          {`${type} ${getFormattedFileSize(file.size)}`.trim()}
        </Text>
      </View>
    </View>
  );
}

function UploadRetry({name, onPress}: {name: string; onPress: () => void}) {
  const styles = getStyles(useTheme());
  const label = useIntl().formatMessage({id: 'upload_item.retry', defaultMessage: 'Retry uploading {name}'}, {name});
  return (
    <TouchFeedback onPress={onPress} style={[styles.cover, styles.retry]} accessibilityLabel={label}>
      <VimbraIcon name='refresh' size={25} color='#fff' />
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  frame: {
    height: THUMBNAIL_SIZE,
    borderWidth: 1,
    borderRadius: BORDER_RADIUS,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
    backgroundColor: theme.centerChannelBg,
  },
  thumbnail: {width: THUMBNAIL_SIZE},
  card: {width: FILE_CONTAINER_WIDTH},
  wideCard: {width: '100%', paddingHorizontal: 12},
  error: {borderWidth: 2, borderColor: theme.errorTextColor},
  content: {flex: 1, outlineOffset: 0},
  description: {flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8, paddingLeft: 8, paddingRight: 16},
  name: {...typography('Body', 200, 'SemiBold'), marginBottom: 2, color: theme.centerChannelColor},
  facts: {...typography('Body', 75), color: dimmedColor(theme)},
  cover: {position: 'absolute', inset: -1, borderRadius: BORDER_RADIUS},
  retry: {alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0, 0, 0, 0.8)'},
}));
