import {StyleSheet, Text, View} from 'react-native';

import {
  CLASSIFICATION_BANNER_HEIGHT,
  CLASSIFICATION_BANNER_MARGIN_BOTTOM,
  CLASSIFICATION_BANNER_MARGIN_HORIZONTAL,
  CLASSIFICATION_BANNER_RADIUS,
} from '@/constants/view';
import type {ClassificationBannerState} from '@/database/queries/classification';
import {typography} from '@/theme/typography';
import {getContrastingSimpleColor} from '@/utils/contrast';

export function GlobalClassificationBanner({visible, levelName, color}: ClassificationBannerState) {
  if (!visible || !levelName || !color) {
    return null;
  }
  return (
    <View style={[styles.banner, {backgroundColor: color}]} testID='global_classification_banner'>
      <Text style={[styles.level, {color: getContrastingSimpleColor(color)}]} numberOfLines={1}>
        {levelName}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  banner: {
    height: CLASSIFICATION_BANNER_HEIGHT,
    marginBottom: CLASSIFICATION_BANNER_MARGIN_BOTTOM,
    marginHorizontal: CLASSIFICATION_BANNER_MARGIN_HORIZONTAL,
    borderRadius: CLASSIFICATION_BANNER_RADIUS,
    justifyContent: 'center',
  },
  level: {...typography('Body', 25, 'SemiBold'), textAlign: 'center', textTransform: 'uppercase'},
});
