import {View} from 'react-native';
import Animated from 'react-native-reanimated';

import {buildAbsoluteUrl} from '@/actions/remote/file';
import {buildProfileImageUrlFromUser} from '@/actions/remote/user';
import {useGalleryItem} from '@/components/gallery/group';
import {openGalleryAtIndex} from '@/components/gallery/open';
import {WebhookIcon} from '@/components/post_list/post/avatar';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {ProfilePicture} from '@/components/user/profile_picture';
import type {UserModel} from '@/database/models/user';
import {useServerUrl} from '@/database/server_context';
import type {GalleryItem} from '@/types/gallery';
import {imageCacheId} from '@/utils/image_cache_id';
import {getLastPictureUpdate} from '@/utils/user';

type Props = {user: UserModel; name: string; size: number; overrideUrl?: string};

const GALLERY_SIZE = {width: 400, height: 400};

/** The picture of a profile. A press shows it large. */
export function UserProfileAvatar(props: Props) {
  const {user, name, size, overrideUrl} = props;
  const galleryIdentifier = `${user.id}-avatarPreview`;
  const serverUrl = useServerUrl();
  const item = galleryItemOf(serverUrl, props);
  const open = () => {
    if (item.uri) {
      // For an integration's picture, a download would fetch the photo of the person behind it.
      openGalleryAtIndex(serverUrl, galleryIdentifier, 0, [item], {hideActions: overrideUrl !== undefined});
    }
  };
  const {ref, onGestureEvent, styles} = useGalleryItem(galleryIdentifier, 0, open);
  return (
    <Animated.View style={styles}>
      <TouchFeedback onPress={() => onGestureEvent()} accessibilityLabel={name} testID='user_profile.avatar'>
        <View ref={ref} collapsable={false}>
          {overrideUrl === undefined ? (
            <ProfilePicture author={user} size={size} statusSize={24} />
          ) : (
            <WebhookIcon cacheId={item.cacheKey} props={{override_icon_url: overrideUrl}} size={size} />
          )}
        </View>
      </TouchFeedback>
    </Animated.View>
  );
}

function galleryItemOf(serverUrl: string, {user, name, overrideUrl}: Props): GalleryItem {
  const lastPictureUpdate = getLastPictureUpdate(user);
  return {
    ...GALLERY_SIZE,
    id: user.id,
    type: 'avatar',
    uri: buildAbsoluteUrl(serverUrl, overrideUrl ?? buildProfileImageUrlFromUser(serverUrl, user)),
    cacheKey: overrideUrl ? imageCacheId.overrideIconOfUrl(overrideUrl) : imageCacheId.user(user.id, lastPictureUpdate),
    name,
    extension: 'png',
    mime_type: 'image/png',
    authorId: overrideUrl === undefined ? user.id : undefined,
    lastPictureUpdate,
  };
}
