import {View} from 'react-native';

import {Badge} from '@/components/labels/badge';
import {badgeProps, type ServerBadges} from '@/components/push_badge/use_server_badges';
import {VimbraIcon} from '@/components/vimbra_icon';

type Props = {
  badges: ServerBadges;
  size?: number;
  iconColor: string;
  isOnCenterBg?: boolean;
  badgeBorderColor: string;
};

export function ServerIcon({badges, size = 24, iconColor, isOnCenterBg, badgeBorderColor}: Props) {
  return (
    <View>
      <VimbraIcon name='server-variant' size={size} color={iconColor} />
      <Badge
        {...badgeProps(badges)}
        isOnCenterBg={isOnCenterBg}
        borderColor={badgeBorderColor}
        style={badges.mentions > 0 ? {left: size - 11, top: -8} : {left: size - 6, top: -5}}
      />
    </View>
  );
}
