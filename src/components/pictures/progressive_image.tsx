import {useMemo, type Ref} from 'react';
import {StyleSheet, View, type StyleProp, type ViewStyle} from 'react-native';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

import {CachedImage} from './cached_image';

const FADE_IN_MS = 300;

type Props = {
  /** The key under which the picture is cached. */
  id: string;
  imageUri: string;
  onError?: () => void;
  forwardRef?: Ref<View>;
  contentFit?: 'cover' | 'contain';
  style?: StyleProp<ViewStyle>;
};

/** A picture that fades in on a grey ground. */
export function ProgressiveImage({id, imageUri, onError, forwardRef, contentFit = 'contain', style}: Props) {
  const backgroundColor = changeOpacity(useTheme().centerChannelColor, 0.08);
  const source = useMemo(() => ({uri: imageUri}), [imageUri]);
  return (
    <View ref={forwardRef} style={[styles.frame, {backgroundColor}, style]}>
      <CachedImage
        id={id}
        nativeID={`image-${id}`}
        recyclingKey={`image-${id}`}
        source={source}
        contentFit={contentFit}
        transition={FADE_IN_MS}
        autoplay
        onError={onError}
        style={StyleSheet.absoluteFill}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {alignItems: 'center', justifyContent: 'center', overflow: 'hidden'},
});
