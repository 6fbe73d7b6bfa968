import {Text, type StyleProp, type ViewStyle} from 'react-native';

import {PressArea, type PressState} from '@/components/press/press_area';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import {device} from '@/platform/device';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

/** In still larger letters, "members" would be wider than one of four tiles on a phone. */
const MAX_SCALE = 1.36;
/** In larger letters, German labels need a third line. */
const LABEL_LINES = device.textScale > 1 ? 3 : 2;
export const OPTIONS_HEIGHT = device.textScale > 1 ? 94 : 62;

/** The style of a tile, for other views that stand in a row of `OptionBox`es. */
export const TILE = {
  flex: 1,
  minWidth: 60,
  maxHeight: OPTIONS_HEIGHT,
  alignItems: 'center',
  justifyContent: 'center',
  borderRadius: 4,
} as const;

type Props = {
  text: string;
  iconName: IconName;
  onPress: () => void;
  isActive?: boolean;
  /** For a tile that is on or off, and says so to screen readers. */
  activeText?: string;
  activeIconName?: IconName;
  isDestructive?: boolean;
  destructiveText?: string;
  destructiveIconName?: IconName;
  containerStyle?: StyleProp<ViewStyle>;
  testID?: string;
};

/** A tile in a row of quick options: an icon above a label. */
export function OptionBox({onPress, isActive = false, isDestructive, containerStyle, testID, ...props}: Props) {
  const theme = useTheme();
  const styles = getStyles(theme);
  const text = (isDestructive && props.destructiveText) || (isActive && props.activeText) || props.text;
  const icon = (isDestructive && props.destructiveIconName) || (isActive && props.activeIconName) || props.iconName;
  const tint = isDestructive ? theme.dndIndicator : theme.buttonBg;

  const styleWhen = ({pressed, hovered}: PressState) => [
    styles.box,
    containerStyle,
    isDestructive && {backgroundColor: changeOpacity(tint, 0.04)},
    (isActive || hovered) && {backgroundColor: changeOpacity(tint, 0.08)},
    pressed && {backgroundColor: changeOpacity(tint, 0.16)},
  ];
  return (
    <PressArea
      onPress={onPress}
      aria-pressed={props.activeText === undefined ? undefined : isActive}
      style={styleWhen}
      testID={testID}
    >
      {({pressed}) => {
        const color = isDestructive || isActive || pressed ? tint : dimmedColor(theme);
        return (
          <>
            <VimbraIcon name={icon} size={24} color={color} />
            <Text
              numberOfLines={LABEL_LINES}
              maxFontSizeMultiplier={MAX_SCALE}
              style={[styles.label, {color}]}
              testID={testID && `${testID}.label`}
            >
              {text}
            </Text>
          </>
        );
      }}
    </PressArea>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  box: {...TILE, backgroundColor: changeOpacity(theme.centerChannelColor, 0.04)},
  label: {
    ...typography('Body', 50, 'SemiBold', MAX_SCALE),
    alignSelf: 'stretch',
    marginHorizontal: 2,
    textAlign: 'center',
  },
}));
