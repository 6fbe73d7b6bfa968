import {StyleSheet, View} from 'react-native';

import {FileIcon} from '@/components/files/file_icon';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import type {Size} from '@/utils/images';

const ICON_SIZE = 48;

/** An empty frame in the place of a picture that cannot be shown. */
export function BrokenImageFrame({width, height, testID = 'broken_image'}: Size & {testID?: string}) {
  const borderColor = changeOpacity(useTheme().centerChannelColor, 0.2);
  const iconSize = Math.max(1, Math.min(ICON_SIZE, width - 2, height - 2));
  return (
    <View style={[styles.frame, {width, height, borderColor}]} testID={testID}>
      <FileIcon failed iconSize={iconSize} backgroundColor='transparent' />
    </View>
  );
}

const styles = StyleSheet.create({
  frame: {alignItems: 'center', justifyContent: 'center', borderWidth: 1, borderRadius: 4, overflow: 'hidden'},
});
