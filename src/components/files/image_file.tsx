import {LinearGradient} from 'expo-linear-gradient';
import type {Ref} from 'react';
import {StyleSheet, useWindowDimensions, View} from 'react-native';

import {DrawingTile} from '@/components/pictures/drawing_tile';
import {ProgressiveImage} from '@/components/pictures/progressive_image';
import {useFailedUris} from '@/components/pictures/use_attempts';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useServerUrl} from '@/database/server_context';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import type {FileInfo} from '@/types/file';
import {isGif, isSvg} from '@/utils/file/kinds';
import {calculateDimensions} from '@/utils/images';

import {fileDisplayUris} from './display_uri';
import {FileIcon} from './file_icon';

export const MOST_OF_WINDOW = 0.45;
const UNKNOWN_SIZE = {width: 48, height: 48};

type Props = {
  file: FileInfo;
  /** Keeps the picture's shape within `wrapperWidth`. Otherwise it is a square as wide as its parent. */
  isSingleImage?: boolean;
  wrapperWidth?: number;
  forwardRef?: Ref<View>;
  /** True in a post, where an SVG file is drawn only once it is open in the gallery. */
  isPosted?: boolean;
};

/** The thumbnail of a picture. It counts as broken when none of its addresses gives a picture. */
export function ImageFile({file, isSingleImage, wrapperWidth, forwardRef, isPosted}: Props) {
  const styles = getStyles(useTheme());
  const window = useWindowDimensions();
  const {hasFailed, noteFailure} = useFailedUris();
  const uri = fileDisplayUris(useServerUrl(), file).find((candidate) => !hasFailed(candidate));

  const maxHeight = MOST_OF_WINDOW * Math.max(window.width, window.height);
  const fitted = calculateDimensions(file.height, file.width, wrapperWidth, maxHeight);
  const ownSize = fitted.width > 0 ? fitted : UNKNOWN_SIZE;
  return (
    <View collapsable={false} style={[styles.frame, isSingleImage ? ownSize : styles.square]}>
      {isPosted && isSvg(file) ? (
        <View ref={forwardRef} collapsable={false} style={StyleSheet.absoluteFill}>
          <DrawingTile />
        </View>
      ) : uri ? (
        <ProgressiveImage
          id={file.id ?? file.clientId ?? uri}
          imageUri={uri}
          // A camera may store a photo on its side, with a note to turn it, which not every server heeds.
          contentFit={isSingleImage ? 'contain' : 'cover'}
          forwardRef={forwardRef}
          onError={() => noteFailure(uri)}
          style={StyleSheet.absoluteFill}
        />
      ) : (
        <View style={styles.broken}>
          <FileIcon failed />
        </View>
      )}
      {isGif(file) && (
        <LinearGradient
          colors={['rgba(0, 0, 0, 0)', 'rgba(0, 0, 0, 0.32)']}
          locations={[0.5, 1]}
          start={[0.5, 0.5]}
          end={[1, 1]}
          style={styles.gifBadge}
        >
          <VimbraIcon name='file-gif' size={24} color='#FFF' />
        </LinearGradient>
      )}
    </View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  frame: {borderRadius: 5, overflow: 'hidden'},
  square: {width: '100%', aspectRatio: 1},
  broken: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 4,
    borderColor: changeOpacity(theme.centerChannelColor, 0.2),
  },
  gifBadge: {position: 'absolute', inset: 0, alignItems: 'flex-end', justifyContent: 'flex-end', padding: 8},
}));
