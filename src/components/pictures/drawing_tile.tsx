import {StyleSheet, View} from 'react-native';

import {FileIcon} from '@/components/files/file_icon';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import type {Size} from '@/utils/images';

const ICON_SIZE = 48;
const DRAWING = {extension: 'svg'};

/**
 * Stands for somebody's SVG file until a press opens it in the gallery. A tiny one can keep the device busy for minutes,
 * and would do so at every look at its message.
 */
export function DrawingTile({size}: {size?: Size}) {
  const backgroundColor = changeOpacity(useTheme().centerChannelColor, 0.08);
  const iconSize = size && Math.max(1, Math.min(ICON_SIZE, size.width, size.height));
  return (
    <View style={[styles.tile, size ?? StyleSheet.absoluteFill, {backgroundColor}]} testID='drawing_tile'>
      <FileIcon file={DRAWING} iconSize={iconSize} backgroundColor='transparent' />
    </View>
  );
}

const styles = StyleSheet.create({
  tile: {alignItems: 'center', justifyContent: 'center', borderRadius: 4, overflow: 'hidden'},
});
