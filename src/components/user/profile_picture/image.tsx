import {useMemo, useState} from 'react';
import {View} from 'react-native';

import {buildAbsoluteUrl} from '@/actions/remote/file';
import {buildProfileImageUrlFromUser} from '@/actions/remote/user';
import {CachedImage} from '@/components/pictures/cached_image';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {ACCOUNT_OUTLINE_IMAGE} from '@/constants/profile';
import {useServerUrl} from '@/database/server_context';
import type {PictureAddress} from '@/platform/images';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme, makeStyleSheetFromValue} from '@/theme/styles';
import type {AnyUser} from '@/utils/fields';
import {imageCacheId} from '@/utils/image_cache_id';
import {getLastPictureUpdate} from '@/utils/user';

export type ProfileImageProps = {
  author?: AnyUser;
  size: number;
  iconSize?: number;
  /** An icon or picture to show instead of the one from the server. */
  source?: IconName | PictureAddress;
  /** The user's server, where it is not the current one. */
  url?: string;
};

const GLYPH_SHARE = 0.75;

/** These pictures come from the cache almost at once, so a placeholder would only flash. */
const urisLoadedBefore = new Set<string | undefined>();

export function ProfileImage({author, source, iconSize, ...props}: ProfileImageProps) {
  const theme = useTheme();
  if (author && typeof source !== 'string') {
    return <UserImage author={author} source={source} {...props} />;
  }
  return (
    <VimbraIcon
      name={typeof source === 'string' ? source : ACCOUNT_OUTLINE_IMAGE}
      size={iconSize ?? props.size}
      color={changeOpacity(theme.centerChannelColor, 0.6)}
    />
  );
}

function UserImage({
  author,
  source,
  size,
  url,
}: {
  author: AnyUser;
  source?: PictureAddress;
  size: number;
  url?: string;
}) {
  const styles = getStyles(useTheme());
  const currentServerUrl = useServerUrl();
  const serverUrl = url || currentServerUrl;
  const uri = buildAbsoluteUrl(serverUrl, buildProfileImageUrlFromUser(serverUrl, author));
  const serverPicture = useMemo(() => (uri ? {uri} : undefined), [uri]);
  // With the user's id as the key, the cache would return the old picture instead of the one that was just picked.
  const id = source ? undefined : imageCacheId.user(author.id, getLastPictureUpdate(author));
  const picture = source ?? serverPicture;
  // The placeholder is removed once the picture is loaded, because it would show through a transparent one.
  const [loadedUri, setLoadedUri] = useState(urisLoadedBefore.has(picture?.uri) ? picture?.uri : undefined);
  const {disc} = ofSize(size);
  return (
    <View style={[styles.frame, disc]}>
      {(!picture || picture.uri !== loadedUri) && <ProfileImage size={size * GLYPH_SHARE} />}
      <CachedImage
        key={id}
        id={id}
        serverUrl={serverUrl}
        source={picture}
        onLoad={() => {
          urisLoadedBefore.add(picture?.uri);
          setLoadedUri(picture?.uri);
        }}
        onError={() => setLoadedUri(undefined)}
        style={[styles.picture, disc]}
      />
    </View>
  );
}

const ofSize = makeStyleSheetFromValue((size: number) => ({disc: {width: size, height: size, borderRadius: size / 2}}));

const getStyles = makeStyleSheetFromTheme((theme) => ({
  frame: {alignItems: 'center', justifyContent: 'center', backgroundColor: theme.centerChannelBg},
  picture: {position: 'absolute'},
}));
