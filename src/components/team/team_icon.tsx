import {useMemo} from 'react';
import {StyleSheet, Text, View} from 'react-native';

import {buildAbsoluteUrl} from '@/actions/remote/file';
import {buildTeamIconUrl} from '@/actions/remote/team';
import {CachedImage} from '@/components/pictures/cached_image';
import {useFailedUris} from '@/components/pictures/use_attempts';
import {useServerUrl} from '@/database/server_context';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {withStandIn} from '@/theme/typography';
import {imageCacheId} from '@/utils/image_cache_id';

type Props = {
  id: string;
  displayName: string;
  /** 0 for a team without a picture. */
  lastIconUpdate?: number;
  /** Rounds the corners so that the icon fits into the frame around the current team. */
  selected?: boolean;
  textColor?: string;
  backgroundColor?: string;
  testID?: string;
};

/** Fills its parent with the team's picture, or with the first two letters of its name. */
export function TeamIcon({id, displayName, lastIconUpdate = 0, selected, testID, ...colors}: Props) {
  const theme = useTheme();
  const serverUrl = useServerUrl();
  const {hasFailed, noteFailure} = useFailedUris();
  const uri = lastIconUpdate ? buildAbsoluteUrl(serverUrl, buildTeamIconUrl(serverUrl, id, lastIconUpdate)) : '';
  const source = useMemo(() => ({uri}), [uri]);
  const backgroundColor = colors.backgroundColor ?? changeOpacity(theme.sidebarText, 0.16);

  return (
    <View aria-hidden style={[styles.icon, {backgroundColor, borderRadius: selected ? 6 : 8}]} testID={testID}>
      {uri && !hasFailed(uri) ? (
        <CachedImage
          id={imageCacheId.teamIcon(id, lastIconUpdate)}
          source={source}
          onError={() => noteFailure(uri)}
          style={styles.picture}
        />
      ) : (
        <Text allowFontScaling={false} style={[styles.initials, {color: colors.textColor ?? theme.sidebarText}]}>
          {Array.from(displayName).slice(0, 2).join('').toUpperCase()}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  icon: {width: '100%', height: '100%', alignItems: 'center', justifyContent: 'center', overflow: 'hidden'},
  picture: {width: '100%', height: '100%', backgroundColor: '#fff'},
  // Fixed sizes instead of `typography`, whose texts grow with the system's font size: the frame does not grow.
  initials: {fontFamily: withStandIn('Metropolis-SemiBold'), fontSize: 20, lineHeight: 28, fontWeight: '600'},
});
