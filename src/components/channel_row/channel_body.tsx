import {Text, View} from 'react-native';

import {useActiveCustomStatus} from '@/components/user/use_active_custom_status';
import {useObservedAll} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {useIsTablet} from '@/platform/device';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {nonBreakingString} from '@/utils/text';

import {CustomStatusEmoji} from '../emoji/custom_status_emoji';
import {nameStyle, type RowLook} from './styles';

type Props = {displayName: string; channelName: string; teamDisplayName?: string; teammateId: string; look: RowLook};

export function ChannelBody({displayName, channelName, teamDisplayName, teammateId, look}: Props) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const isTablet = useIsTablet();

  const suffix =
    teamDisplayName && isTablet ? (
      <Text style={styles.team}>{nonBreakingString(`  ${teamDisplayName}`)}</Text>
    ) : (
      channelName !== '' && <Text style={styles.channelName}>{nonBreakingString(` ~${channelName}`)}</Text>
    );
  const name = (
    <Text numberOfLines={1} style={[nameStyle(theme, look), styles.shrinking]}>
      {nonBreakingString(displayName)}
      {suffix}
    </Text>
  );

  if (teamDisplayName && !isTablet) {
    return (
      <View style={styles.shrinking}>
        {name}
        <Text numberOfLines={1} style={styles.team}>
          {nonBreakingString(teamDisplayName)}
        </Text>
      </View>
    );
  }
  return (
    <>
      {name}
      {teammateId !== '' && <CustomStatus userId={teammateId} />}
    </>
  );
}

function CustomStatus({userId}: {userId: string}) {
  const {database} = useServer();
  const styles = getStyles(useTheme());
  const {user, isEnabled} =
    useObservedAll(
      () => ({
        user: observeUser(database, userId),
        isEnabled: observeConfigBooleanValue(database, 'EnableCustomUserStatuses'),
      }),
      [database, userId],
    ) ?? {};
  const status = useActiveCustomStatus(isEnabled && !user?.isBot ? user : undefined);
  return <CustomStatusEmoji customStatus={status} style={styles.status} />;
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  shrinking: {flexShrink: 1},
  channelName: {...typography('Body', 200), color: dimmedColor(theme)},
  team: {...typography('Body', 75), color: changeOpacity(theme.centerChannelColor, 0.8)},
  status: {marginLeft: 4},
}));
