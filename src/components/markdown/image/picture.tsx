import {View} from 'react-native';

import {SingleImage} from '@/components/gallery/single_image';
import {DrawingTile} from '@/components/pictures/drawing_tile';
import {ProgressiveImage} from '@/components/pictures/progressive_image';
import {useFailedUris} from '@/components/pictures/use_attempts';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Screens, type ScreenName} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {useTheme} from '@/theme/provider';
import type {PostImage} from '@/types/post';
import {imageCacheId} from '@/utils/image_cache_id';
import {isGifTooLarge, type Size} from '@/utils/images';
import {isSvgImage, removeImageProxyForKey} from '@/utils/markdown';

import {offerToCopyLink} from '../inline/link';

export type ImageProps = {
  /** The address as written in the message. If it starts with "/", it is on the current server. */
  source: string;
  alt: string;
  imagesMetadata: Record<string, PostImage | undefined>;
  postId?: string;
  location?: ScreenName;
  /** Leaves all presses to the view around the picture. */
  disabled: boolean;
};

type Props = ImageProps & {size: Size; metadata?: PostImage};

/** Draws an image of a message at the given size, or an icon if the image cannot be shown. */
export function MessagePicture({
  source,
  alt,
  size,
  metadata,
  postId = '',
  location = Screens.CHANNEL,
  disabled,
}: Props) {
  const theme = useTheme();
  const serverUrl = useServerUrl();
  const {hasFailed, noteFailure} = useFailedUris();
  if (hasFailed(source) || isGifTooLarge(metadata)) {
    return (
      <VimbraIcon
        name='file-image-broken-outline-large'
        size={24}
        color={theme.centerChannelColor}
        accessibilityLabel={alt}
      />
    );
  }
  if (!size.width || !size.height) {
    return null;
  }

  const uri = source.startsWith('/') ? serverUrl + source : source;
  const onError = () => noteFailure(source);
  const name = {role: 'img', accessibilityLabel: alt} as const;
  const isSvg = isSvgImage(metadata, uri);

  // The key is the loaded address: else a message could have its picture cached under the address of another.
  const id = imageCacheId.webPicture(uri);
  const picture = (
    <View {...name} style={size}>
      {isSvg ? <DrawingTile size={size} /> : <ProgressiveImage id={id} imageUri={uri} onError={onError} style={size} />}
    </View>
  );
  if (disabled) {
    return picture;
  }
  return (
    <SingleImage
      id={id}
      uri={uri}
      size={size}
      naturalSize={metadata}
      isSvg={isSvg}
      postId={postId}
      location={location}
      onLongPress={() => offerToCopyLink(source)}
    >
      {picture}
    </SingleImage>
  );
}

export function metadataOfImage({source, imagesMetadata}: ImageProps): PostImage | undefined {
  const key = removeImageProxyForKey(source);
  return Object.hasOwn(imagesMetadata, key) ? imagesMetadata[key] : undefined;
}
