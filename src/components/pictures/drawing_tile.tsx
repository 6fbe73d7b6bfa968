import {StyleSheet, View} from 'react-native';

import {FileIcon} from '@/components/files/file_icon';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import type {Size} from '@/utils/images';

const ICON_SIZE = 48;
const DRAWING = {extension: 'svg'};

/**
 * Takes the place of an SVG file in a message until a press opens it in the gallery. Even a tiny SVG can keep the
 * device busy for minutes, each time its message is drawn.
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
