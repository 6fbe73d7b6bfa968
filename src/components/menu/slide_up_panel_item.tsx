import {Text, type ImageStyle, type StyleProp, type TextStyle} from 'react-native';

import {IconOrPicture, type IconOrPictureSource} from '@/components/pictures/icon_or_picture';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {ITEM_HEIGHT} from '@/constants/view';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';
import {imageCacheId} from '@/utils/image_cache_id';

export type SlideUpPanelItemProps = {
  text: string;
  onPress: () => unknown;
  destructive?: boolean;
  leftIcon?: IconOrPictureSource;
  leftIconStyles?: StyleProp<TextStyle>;
  leftImageStyles?: StyleProp<ImageStyle>;
  rightIcon?: IconOrPictureSource;
  rightIconStyles?: StyleProp<TextStyle>;
  rightImageStyles?: StyleProp<ImageStyle>;
  textStyles?: StyleProp<TextStyle>;
  testID?: string;
};

/** A row of a sheet's menu. It reaches over the sheet's padding, so that its highlight fills the width. */
export function SlideUpPanelItem(props: SlideUpPanelItemProps) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const onPress = usePreventDoubleTap(() => props.onPress());
  const warning = props.destructive && styles.destructive;
  return (
    <TouchFeedback
      type='native'
      underlayColor={changeOpacity(theme.buttonBg, 0.08)}
      onPress={onPress}
      style={styles.row}
      testID={props.testID}
    >
      <IconOrPicture
        source={props.leftIcon}
        cacheId={imageCacheId.menuRow}
        iconStyle={[styles.icon, styles.left, props.leftIconStyles, warning]}
        imageStyle={[styles.left, props.leftImageStyles]}
      />
      <Text numberOfLines={2} style={[styles.text, warning, props.textStyles]}>
        {props.text}
      </Text>
      <IconOrPicture
        source={props.rightIcon}
        cacheId={imageCacheId.menuRow}
        iconStyle={[styles.icon, props.rightIconStyles, warning]}
        imageStyle={props.rightImageStyles}
      />
    </TouchFeedback>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  row: {
    minHeight: ITEM_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    marginHorizontal: -20,
    paddingHorizontal: 20,
    paddingVertical: 4,
  },
  icon: {color: dimmedColor(theme)},
  left: {marginRight: 16},
  // Aligned left even for right-to-left text, so that the text stays next to its icon.
  text: {...typography('Body', 200), flex: 1, marginRight: 5, textAlign: 'left', color: theme.centerChannelColor},
  destructive: {color: theme.dndIndicator},
}));
