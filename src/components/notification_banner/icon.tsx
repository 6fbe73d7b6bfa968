import {StyleSheet, View} from 'react-native';

import {CachedImage} from '@/components/pictures/cached_image';
import {WebhookIcon} from '@/components/post_list/post/avatar';
import {OnServer} from '@/components/providers/on_server';
import {ProfileImage} from '@/components/user/profile_picture/image';
import {useObservedAll} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import type {NotificationPayload} from '@/types/notification';
import {imageCacheId} from '@/utils/image_cache_id';
import {hasWebhookIcon} from '@/utils/post';

const SIZE = 36;
const APP_ICON = require('../../../assets/images/icon.png');

/** The banner lies above all screens and may come from another server than theirs, so the server is given. */
export function NotificationIcon({serverUrl, payload}: {serverUrl: string; payload: NotificationPayload}) {
  return (
    <OnServer serverUrl={serverUrl}>
      <View style={styles.frame}>
        <Sender payload={payload} />
      </View>
    </OnServer>
  );
}

function Sender({payload}: {payload: NotificationPayload}) {
  const {database} = useServer();
  const {sender_id: senderId = '', override_icon_url: iconPath = ''} = payload;
  const stored = useObservedAll(
    () => ({
      sender: observeUser(database, senderId),
      allowsOverride: observeConfigBooleanValue(database, 'EnablePostIconOverride'),
    }),
    [database, senderId],
  );
  if (!stored) {
    return null;
  }
  const {sender, allowsOverride} = stored;
  if (allowsOverride && hasWebhookIcon({props: payload})) {
    return <WebhookIcon cacheId={imageCacheId.overrideIconOfUrl(iconPath)} props={payload} size={SIZE} color='white' />;
  }
  return sender ? <ProfileImage author={sender} size={SIZE} /> : <CachedImage source={APP_ICON} style={styles.frame} />;
}

const styles = StyleSheet.create({
  frame: {
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
});
