import {View} from 'react-native';

import {Badge} from '@/components/labels/badge';
import {badgeProps, type ServerBadges} from '@/components/push_badge/use_server_badges';
import {VimbraIcon} from '@/components/vimbra_icon';

type Props = {
  badges: ServerBadges;
  size?: number;
  iconColor: string;
  badgeBackgroundColor?: string;
  badgeBorderColor: string;
  badgeColor?: string;
};

export function ServerIcon({badges, size = 24, iconColor, badgeBackgroundColor, badgeBorderColor, badgeColor}: Props) {
  return (
    <View>
      <VimbraIcon name='server-variant' size={size} color={iconColor} />
      <Badge
        {...badgeProps(badges)}
        backgroundColor={badgeBackgroundColor}
        borderColor={badgeBorderColor}
        color={badgeColor}
        style={badges.mentions > 0 ? {left: size - 11, top: -8} : {left: size - 6, top: -5}}
      />
    </View>
  );
}
