import {CachedImage} from '@/components/pictures/cached_image';
import type {IconOrPictureSource} from '@/components/pictures/icon_or_picture';
import {useFailedUris} from '@/components/pictures/use_attempts';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {imageCacheId} from '@/utils/image_cache_id';
import {isValidUrl} from '@/utils/url/parse';

import {VimbraIcon} from '../vimbra_icon';

type Props = {icon: IconOrPictureSource; iconColor?: string; destructive?: boolean};

const SIZE = {width: 24, height: 24};

/** A glyph, or a picture from the web. If the picture cannot be loaded, a plug takes its place. */
export function OptionIcon({icon, iconColor, destructive}: Props) {
  const theme = useTheme();
  const {hasFailed, noteFailure} = useFailedUris();
  if (typeof icon !== 'string' && isValidUrl(icon.uri) && !hasFailed(icon.uri)) {
    return (
      <CachedImage
        id={imageCacheId.optionIcon(icon.uri)}
        source={icon}
        style={SIZE}
        onError={() => noteFailure(icon.uri)}
      />
    );
  }
  const color = iconColor || (destructive ? theme.dndIndicator : dimmedColor(theme));
  return <VimbraIcon name={typeof icon === 'string' ? icon : 'power-plug-outline'} color={color} />;
}
