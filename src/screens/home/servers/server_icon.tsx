import {View} from 'react-native';

import {Badge} from '@/components/badge';
import {VimbraIcon} from '@/components/vimbra_icon';

import {badgeProps, type ServerBadges} from '../badges/use_server_badges';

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
