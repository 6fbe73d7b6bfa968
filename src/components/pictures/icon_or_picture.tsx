import type {ImageStyle, StyleProp, TextStyle} from 'react-native';

import {VimbraIcon, type IconName} from '@/components/vimbra_icon';
import type {PictureAddress} from '@/platform/images';
import {isValidUrl} from '@/utils/url/parse';

import {CachedImage} from './cached_image';

export type IconOrPictureSource = IconName | PictureAddress;

type Props = {
  source?: IconOrPictureSource;
  /** A function of `imageCacheId`. */
  cacheId: (url: string) => string;
  iconStyle?: StyleProp<TextStyle>;
  imageStyle?: StyleProp<ImageStyle>;
};

const SIZE = 24;

/** The icon of a row: a glyph, or a picture from the web. An address that is not valid shows nothing. */
export function IconOrPicture({source, cacheId, iconStyle, imageStyle}: Props) {
  if (typeof source === 'string') {
    return <VimbraIcon name={source} size={SIZE} style={iconStyle} />;
  }
  if (source && isValidUrl(source.uri)) {
    return <CachedImage id={cacheId(source.uri)} source={source} style={[imageStyle, {width: SIZE, height: SIZE}]} />;
  }
  return null;
}
