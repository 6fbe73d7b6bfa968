import {useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';
import {combineLatest, map, of, switchMap} from 'rxjs';

import {WebhookIcon} from '@/components/post_list/post/avatar';
import {ProfileImage} from '@/components/user/profile_picture/image';
import {General} from '@/constants/general';
import {useObserved} from '@/database/hooks';
import {observeChannel} from '@/database/queries/channel';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observePost} from '@/database/queries/post';
import {observeCurrentChannelId, observeCurrentUserId} from '@/database/queries/system';
import {observeUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {typography} from '@/theme/typography';
import type {GalleryItem} from '@/types/gallery';
import {imageCacheId} from '@/utils/image_cache_id';
import {hasWebhookIcon, isFromWebhook, postUserDisplayName, propsOf} from '@/utils/post';
import {displayUsername, markAsOwnName} from '@/utils/user';

const AVATAR_SIZE = 32;

/** Who shared the item, and where. */
export function Origin({item}: {item: GalleryItem}) {
  const intl = useIntl();
  const {database} = useServer();
  const origin = useObserved(
    () => observeOrigin(database, item),
    [database, item.postId, item.authorId, item.channelId],
  );
  if (!origin) {
    return <View style={styles.details} />;
  }

  const {author, webhookPost, isOwn} = origin;
  const isAvatar = item.type === 'avatar';
  const displayName = isAvatar ? item.name : origin.name;
  const channelName = isAvatar ? '' : origin.channelName;
  return (
    <>
      {!isAvatar && (
        <View style={styles.avatar}>
          {webhookPost ? (
            <WebhookIcon
              cacheId={imageCacheId.overrideIconOfPost(webhookPost.id)}
              props={propsOf(webhookPost)}
              color='white'
            />
          ) : (
            <ProfileImage author={author} size={AVATAR_SIZE} />
          )}
        </View>
      )}
      <View style={styles.details}>
        <Text numberOfLines={1} style={styles.name}>
          {isOwn ? markAsOwnName(intl, displayName) : displayName}
        </Text>
        {Boolean(channelName) && (
          <Text numberOfLines={1} style={styles.channel}>
            {intl.formatMessage(
              {id: 'gallery.footer.channel_name', defaultMessage: 'Shared in {channelName}'},
              {channelName},
            )}
          </Text>
        )}
      </View>
    </>
  );
}

function observeOrigin(database: Database, {postId = '', authorId = '', channelId}: GalleryItem) {
  // The post of a file that a search has found need not be stored, nor be in the current channel.
  const ownChannelId = channelId ? of(channelId) : observeCurrentChannelId(database);
  return observePost(database, postId).pipe(
    switchMap((post) =>
      combineLatest({
        post: of(post),
        author: observeUser(database, post?.userId ?? authorId),
        channel: (post ? of(post.channelId) : ownChannelId).pipe(switchMap((id) => observeChannel(database, id))),
        currentUserId: observeCurrentUserId(database),
        overridesName: observeConfigBooleanValue(database, 'EnablePostUsernameOverride'),
        overridesIcon: observeConfigBooleanValue(database, 'EnablePostIconOverride'),
      }),
    ),
    map(({post, author, channel, currentUserId, overridesName, overridesIcon}) => {
      return {
        author,
        isOwn: author?.id === currentUserId && !(post && isFromWebhook(post)),
        name: post ? postUserDisplayName(post, author, overridesName) : displayUsername(author),
        webhookPost: post && overridesIcon && hasWebhookIcon(post) ? post : undefined,
        channelName: channel?.displayName && (channel.type === General.DM_CHANNEL ? '@' : '~') + channel.displayName,
      };
    }),
  );
}

const styles = StyleSheet.create({
  avatar: {
    width: AVATAR_SIZE,
    height: AVATAR_SIZE,
    marginRight: 4,
    borderRadius: AVATAR_SIZE / 2,
    overflow: 'hidden',
    backgroundColor: 'rgba(255, 255, 255, 0.4)',
  },
  details: {flex: 1},
  name: {...typography('Body', 200, 'SemiBold'), color: '#FFF'},
  channel: {...typography('Body', 75), color: 'rgba(255, 255, 255, 0.56)'},
});
