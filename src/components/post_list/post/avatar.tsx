import type {ComponentProps} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {buildAbsoluteUrl} from '@/actions/remote/file';
import {CachedImage} from '@/components/pictures/cached_image';
import {useFailedUris} from '@/components/pictures/use_attempts';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {ProfilePicture} from '@/components/user/profile_picture';
import {VimbraIcon} from '@/components/vimbra_icon';
import type {ScreenName} from '@/constants/screens';
import {PROFILE_PICTURE_EMOJI_SIZE, PROFILE_PICTURE_SIZE} from '@/constants/view';
import type {PostModel} from '@/database/models/post';
import type {UserModel} from '@/database/models/user';
import {useServerUrl} from '@/database/server_context';
import {useTheme} from '@/theme/provider';
import type {PostProps} from '@/types/post';
import {imageCacheId} from '@/utils/image_cache_id';
import {hasWebhookIcon, isFromWebhook, propsOf} from '@/utils/post';
import {ensureString} from '@/utils/type_tests';
import {displayUsername} from '@/utils/user';

import {usePostConfig} from '../post_config';
import {openAuthorProfile} from './presses';

type Props = {post: PostModel; author?: UserModel; location: ScreenName};

export function Avatar({post, author, location}: Props) {
  const {locale} = useIntl();
  const openProfile = () => author && openAuthorProfile(post, location);
  const picture = <PostPicture postId={post.id} props={propsOf(post)} author={author} iconSize={24} />;

  if (isFromWebhook(post)) {
    return picture;
  }
  // The name beside it opens the same profile, so the keyboard needs to stop at only one of them.
  return (
    <TouchFeedback
      onPress={openProfile}
      activeOpacity={0.72}
      tabIndex={-1}
      accessibilityLabel={displayUsername(author, locale)}
    >
      {picture}
    </TouchFeedback>
  );
}

type PictureProps = {postId: string; props: PostProps} & Omit<ComponentProps<typeof ProfilePicture>, 'size'>;

/** The author's picture, unless a webhook may give another one. */
export function PostPicture({postId, props, ...picture}: PictureProps) {
  const {enablePostIconOverride} = usePostConfig();
  return enablePostIconOverride && hasWebhookIcon({props}) ? (
    <WebhookIcon cacheId={imageCacheId.overrideIconOfPost(postId)} props={props} />
  ) : (
    <ProfilePicture {...picture} size={PROFILE_PICTURE_SIZE} />
  );
}

type IconProps = {cacheId: string; props: PostProps; size?: number; color?: string};

/** The picture of this webhook, or else the one for all webhooks. */
export function WebhookIcon({cacheId, props, size = PROFILE_PICTURE_SIZE, color}: IconProps) {
  const theme = useTheme();
  const serverUrl = useServerUrl();
  const {hasFailed, noteFailure} = useFailedUris();
  const {override_icon_url: address, override_icon_emoji: isEmoji} = props;
  const uri = buildAbsoluteUrl(serverUrl, ensureString(address));
  const side = isEmoji ? PROFILE_PICTURE_EMOJI_SIZE : size;

  return (
    <View style={[styles.frame, {width: size, height: size}, !isEmoji && {borderRadius: size / 2}]}>
      {uri && !hasFailed(uri) ? (
        <CachedImage id={cacheId} source={{uri}} onError={() => noteFailure(uri)} style={{width: side, height: side}} />
      ) : (
        <VimbraIcon name='webhook' size={size} color={color ?? theme.centerChannelColor} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {alignItems: 'center', justifyContent: 'center', overflow: 'hidden'},
});
