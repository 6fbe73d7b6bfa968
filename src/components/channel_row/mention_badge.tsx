import {View} from 'react-native';

import {Badge} from '@/components/labels/badge';
import {useTheme} from '@/theme/provider';

import {getStyleSheet} from './styles';

type Props = {count: number; isMuted?: boolean; isOnCenterBg?: boolean; testID?: string};

export function MentionBadge({count, isMuted, isOnCenterBg, testID}: Props) {
  const styles = getStyleSheet(useTheme());
  return (
    <View style={isMuted && styles.mutedBadge}>
      <Badge
        value={count}
        visible={count > 0}
        isOnCenterBg={isOnCenterBg}
        style={[styles.badge, isOnCenterBg && styles.badgeOnCenterBg]}
        testID={testID}
      />
    </View>
  );
}
