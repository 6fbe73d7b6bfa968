import {type ReactNode, useMemo} from 'react';
import {StyleSheet, View} from 'react-native';

import {SingleImage, type SingleImageProps} from '@/components/gallery/single_image';
import type {PostImage} from '@/types/post';
import {imageCacheId} from '@/utils/image_cache_id';
import {isGifTooLarge, type Size} from '@/utils/images';
import {isSvgImage} from '@/utils/markdown';
import {isValidUrl} from '@/utils/url/parse';

import {BrokenImageFrame} from './broken_image_frame';
import {CachedImage} from './cached_image';
import {DrawingTile} from './drawing_tile';
import {useFailedUris} from './use_attempts';

type Props = Omit<SingleImageProps, 'id' | 'children'> & {
  /** The size and format that the server has found out. */
  metadata?: PostImage;
  isRound?: boolean;
  onLoad?: (size: Size) => void;
  /** Stands in the place of a picture that cannot be shown. Unless given, an empty frame does. */
  broken?: ReactNode;
};

/** A picture that a message names by its address. It opens in the gallery. */
export function WebPicture({metadata, isRound, onLoad, broken, ...props}: Props) {
  const {uri, size} = props;
  const {hasFailed, noteFailure} = useFailedUris();
  const source = useMemo(() => ({uri}), [uri]);

  if (hasFailed(uri) || !isValidUrl(uri) || isGifTooLarge(metadata)) {
    return broken === undefined ? <BrokenImageFrame {...size} /> : broken;
  }
  const id = imageCacheId.webPicture(uri);
  const isSvg = isSvgImage(metadata, uri);
  return (
    <SingleImage id={id} naturalSize={metadata} isSvg={isSvg} {...props}>
      <View style={[styles.corners, isRound && {borderRadius: size.width / 2}]}>
        {isSvg ? (
          <DrawingTile size={size} />
        ) : (
          <CachedImage
            id={id}
            source={source}
            contentFit={isRound ? 'cover' : 'contain'}
            style={size}
            autoplay
            onLoad={onLoad}
            onError={() => noteFailure(uri)}
            testID='web_picture'
          />
        )}
      </View>
    </SingleImage>
  );
}

const styles = StyleSheet.create({corners: {borderRadius: 3, overflow: 'hidden'}});
