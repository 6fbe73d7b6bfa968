import {useIntl} from 'react-intl';
import {type StyleProp, StyleSheet, type ViewStyle} from 'react-native';

import {spokenName} from '@/components/channel_row/spoken_name';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {useServerBadges} from '@/components/push_badge/use_server_badges';
import {useServerUrl} from '@/database/server_context';
import {changeOpacity, isVisibleOn} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

import {ServerIcon} from './server_icon';
import {openServers, YOUR_SERVERS} from './sheet';

type Props = {iconStyle?: StyleProp<ViewStyle>; iconColor?: string; badgeBorderColor?: string};

/** The button at the top left of a screen that opens the list of servers. Its badge counts for the other servers. */
export function Servers({iconStyle, iconColor, badgeBorderColor}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const badges = useServerBadges({exceptServer: useServerUrl()});
  // A server can choose the theme, and must not hide the button that leads to the other servers.
  const isOwnColorVisible = isVisibleOn(theme.sidebarBg, theme.sidebarHeaderTextColor);
  const color = isOwnColorVisible ? theme.sidebarHeaderTextColor : theme.sidebarText;
  return (
    <TouchFeedback
      litOnHover
      accessibilityLabel={spokenName(intl, intl.formatMessage(YOUR_SERVERS), badges.unread, badges.mentions)}
      onPress={openServers}
      hitSlop={{top: 10, left: 16, right: 10}}
      style={[styles.button, iconStyle]}
      testID='channel_list.servers.server_icon'
    >
      <ServerIcon
        badges={badges}
        iconColor={iconColor ?? changeOpacity(color, 0.56)}
        badgeBorderColor={badgeBorderColor ?? theme.sidebarBg}
      />
    </TouchFeedback>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    zIndex: 10,
    top: 10,
    left: 16,
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
  },
});
