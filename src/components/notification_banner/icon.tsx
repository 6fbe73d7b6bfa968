import {useMemo} from 'react';
import {StyleSheet, View} from 'react-native';

import {buildAbsoluteUrl} from '@/actions/remote/file';
import {buildProfileImageUrlFromUser} from '@/actions/remote/user';
import {CachedImage} from '@/components/pictures/cached_image';
import {OnServer} from '@/components/providers/on_server';
import {VimbraIcon} from '@/components/vimbra_icon';
import {useObservedAll} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import type {NotificationPayload} from '@/types/notification';
import {imageCacheId} from '@/utils/image_cache_id';
import {getLastPictureUpdate} from '@/utils/user';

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
  const {serverUrl, database} = useServer();
  const {sender_id: senderId = '', override_icon_url: iconPath} = payload;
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
  if (allowsOverride && payload.from_webhook === 'true' && payload.use_user_icon !== 'true') {
    return iconPath ? (
      <Portrait id={imageCacheId.overrideIconOfUrl(iconPath)} path={iconPath} />
    ) : (
      <VimbraIcon name='webhook' style={styles.glyph} />
    );
  }
  if (!sender) {
    return <CachedImage source={APP_ICON} style={styles.frame} />;
  }
  const id = imageCacheId.user(sender.id, getLastPictureUpdate(sender));
  return <Portrait id={id} path={buildProfileImageUrlFromUser(serverUrl, sender)} />;
}

function Portrait({id, path}: {id: string; path: string}) {
  const uri = buildAbsoluteUrl(useServer().serverUrl, path);
  const source = useMemo(() => ({uri}), [uri]);
  return <CachedImage id={id} source={source} style={styles.frame} />;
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
  glyph: {color: 'white', fontSize: 28},
});
