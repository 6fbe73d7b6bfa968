import {useMemo, useState, type Ref} from 'react';
import {StyleSheet, View, type ImageStyle, type StyleProp, type ViewStyle} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

import {CachedImage} from './cached_image';

const FADE_IN_MS = 300;

type Props = {
  /** The key under which the picture is cached. */
  id: string;
  imageUri?: string;
  /** A picture on this device, in place of `imageUri`. */
  defaultSource?: {uri: string};
  /** Stands in for the picture, which is then only asked for once it has been in view. */
  thumbnailUri?: string;
  inViewPort?: boolean;
  onError?: () => void;
  forwardRef?: Ref<View>;
  contentFit?: 'cover' | 'contain';
  style?: StyleProp<ViewStyle>;
  imageStyle?: StyleProp<ImageStyle>;
};

/** A picture that fades in on a grey ground. */
export function ProgressiveImage({
  id,
  imageUri,
  defaultSource,
  thumbnailUri,
  inViewPort = false,
  onError,
  forwardRef,
  contentFit = 'contain',
  style,
  imageStyle,
}: Props) {
  const backgroundColor = changeOpacity(useTheme().centerChannelColor, 0.08);
  const [wasInView, setWasInView] = useState(inViewPort);
  if (inViewPort && !wasInView) {
    setWasInView(true);
  }
  const uri = defaultSource?.uri ?? (wasInView || !thumbnailUri ? imageUri : undefined);
  const source = useMemo(() => (uri ? {uri} : undefined), [uri]);
  const placeholder = useMemo(() => (thumbnailUri ? {uri: thumbnailUri} : undefined), [thumbnailUri]);
  return (
    <View ref={forwardRef} style={[styles.frame, {backgroundColor}, style]}>
      <CachedImage
        id={id}
        nativeID={`image-${id}`}
        recyclingKey={`image-${id}`}
        source={source}
        placeholder={placeholder}
        placeholderContentFit='cover'
        contentFit={contentFit}
        transition={defaultSource ? 0 : FADE_IN_MS}
        autoplay
        onError={onError}
        style={[StyleSheet.absoluteFill, imageStyle]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {alignItems: 'center', justifyContent: 'center', overflow: 'hidden'},
});
