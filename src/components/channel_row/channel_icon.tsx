import {useEffect} from 'react';
import {type StyleProp, StyleSheet, Text, View, type ViewStyle} from 'react-native';
import {map, switchMap} from 'rxjs';

import {fetchUserByIdBatched} from '@/actions/remote/user';
import {ProfilePicture} from '@/components/user/profile_picture';
import {General} from '@/constants/general';
import type {Theme} from '@/constants/themes';
import {useObserved} from '@/database/hooks';
import {observeCurrentUserId} from '@/database/queries/system';
import {observeUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';
import {getUserIdFromChannelName} from '@/utils/user';

import {type IconName, VimbraIcon} from '../vimbra_icon';
import type {RowLook} from './styles';

type Props = RowLook & {
  /** The name of a direct channel consists of the ids of its two users. */
  name: string;
  type: string;
  shared?: boolean;
  isArchived?: boolean;
  hasDraft?: boolean;
  membersCount?: number;
  size?: number;
  style?: StyleProp<ViewStyle>;
};

export function ChannelIcon({size = 12, style, ...channel}: Props) {
  return (
    <View style={[styles.centred, {width: size, height: size}, channel.isMuted && styles.muted, style]}>
      <Sign {...channel} size={size} />
    </View>
  );
}

function Sign({size, ...channel}: Props & {size: number}) {
  const theme = useTheme();
  const glyph = glyphOf(channel);
  if (glyph) {
    return <VimbraIcon name={glyph} size={size} color={glyphColor(theme, channel)} />;
  }
  if (channel.type === General.GM_CHANNEL) {
    return <OthersCount {...channel} size={size} />;
  }
  return channel.type === General.DM_CHANNEL ? (
    <DmAvatar channelName={channel.name} isOnCenterBg={channel.isOnCenterBg} size={size} />
  ) : null;
}

function glyphOf({isArchived, hasDraft, shared, type}: Props): IconName | undefined {
  if (isArchived) {
    return 'archive-outline';
  }
  if (hasDraft) {
    return 'pencil-outline';
  }
  if (type === General.PRIVATE_CHANNEL) {
    return shared ? 'circle-multiple-outline-lock' : 'lock-outline';
  }
  if (shared) {
    return 'circle-multiple-outline';
  }
  return type === General.OPEN_CHANNEL ? 'globe' : undefined;
}

function glyphColor(theme: Theme, {isUnread, isMuted, isActive, isOnCenterBg}: RowLook) {
  const standsOut = isUnread && !isMuted;
  if (isOnCenterBg) {
    return changeOpacity(theme.centerChannelColor, standsOut ? 1 : 0.75);
  }
  if (isActive) {
    return theme.sidebarText;
  }
  return standsOut ? theme.sidebarUnreadText : changeOpacity(theme.sidebarText, 0.56);
}

function OthersCount({membersCount = 0, size, ...look}: Props & {size: number}) {
  const theme = useTheme();
  const isPlain = !look.isOnCenterBg && !look.isActive && (!look.isUnread || look.isMuted);
  const color = isPlain ? theme.sidebarText : glyphColor(theme, look);
  const ground = look.isOnCenterBg ? theme.centerChannelColor : color;
  return (
    <View style={[styles.centred, styles.square, {backgroundColor: changeOpacity(ground, isPlain ? 0.16 : 0.3)}]}>
      {membersCount > 0 && (
        <Text allowFontScaling={false} style={[styles.count, {color, fontSize: size / 2}]}>
          {membersCount - 1}
        </Text>
      )}
    </View>
  );
}

function DmAvatar({channelName, isOnCenterBg, size}: {channelName: string; isOnCenterBg?: boolean; size: number}) {
  const theme = useTheme();
  const user = useTeammate(channelName);
  if (!user || user.deleteAt > 0) {
    const name = user ? 'archive-outline' : 'account-outline';
    return <VimbraIcon name={name} size={size} color={glyphColor(theme, {isOnCenterBg})} />;
  }
  const ring = isOnCenterBg ? theme.centerChannelBg : theme.sidebarBg;
  return (
    <ProfilePicture
      key={user.id}
      author={user}
      size={size}
      statusSize={12}
      statusStyle={{backgroundColor: ring, borderColor: ring}}
    />
  );
}

/** The other user of a direct message, who is fetched from the server if not stored. */
function useTeammate(channelName: string) {
  const {serverUrl, database} = useServer();
  const teammate = useObserved(
    () =>
      observeCurrentUserId(database).pipe(
        map((currentUserId) => getUserIdFromChannelName(currentUserId, channelName)),
        switchMap((id) => observeUser(database, id).pipe(map((user) => ({id, user})))),
      ),
    [database, channelName],
  );
  const missingId = teammate?.user ? undefined : teammate?.id;
  useEffect(() => {
    if (missingId) {
      fetchUserByIdBatched(serverUrl, missingId);
    }
  }, [serverUrl, missingId]);
  return teammate?.user;
}

const styles = StyleSheet.create({
  centred: {alignItems: 'center', justifyContent: 'center'},
  muted: {opacity: 0.4},
  square: {width: '100%', height: '100%', borderRadius: 4},
  count: typography('Body', 75, 'SemiBold'),
});
