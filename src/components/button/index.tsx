import type {ReactElement, Ref} from 'react';
import {StyleSheet, Text, type Insets, type StyleProp, type TextStyle, type View, type ViewStyle} from 'react-native';

import {PressArea, type PressState} from '@/components/press/press_area';
import {Loading} from '@/components/states/loading';
import type {Theme} from '@/constants/themes';
import {useTheme} from '@/theme/provider';

import {VimbraIcon, type IconName} from '../vimbra_icon';
import {ButtonMarkdownText} from './button_markdown_text';
import {buttonBackgroundStyle, buttonTextStyle, type ButtonEmphasis, type ButtonSize, type ButtonType} from './styles';

export type ButtonProps = {
  ref?: Ref<View>;
  /** Instead of the theme in force. */
  theme?: Theme;
  text: string;
  onPress: () => void;
  size?: ButtonSize;
  emphasis?: ButtonEmphasis;
  isDestructive?: boolean;
  /** For dark backgrounds. */
  isInverted?: boolean;
  disabled?: boolean;
  /** Shows that something is loading. The button can still be pressed. */
  showLoader?: boolean;
  iconName?: IconName;
  iconComponent?: ReactElement;
  isIconOnTheRight?: boolean;
  renderLabelAsMarkdown?: boolean;
  backgroundStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  buttonContainerStyle?: StyleProp<ViewStyle>;
  hitSlop?: Insets | number;
  accessibilityLabel?: string;
  testID?: string;
};

const ICON_SIZES = {xs: 14, s: 14, m: 18, lg: 22};

export function Button(props: ButtonProps) {
  const themeInForce = useTheme();
  const {theme = themeInForce, text, size = 'm', emphasis = 'primary', iconName, showLoader, backgroundStyle} = props;
  const type = typeOf(props);
  const labelStyle = StyleSheet.flatten<TextStyle>([
    styles.label,
    buttonTextStyle(theme, size, emphasis, type),
    props.textStyle,
  ]);

  // A link has no background to darken, and a caller's own colour would hide the darker one. So these buttons dim.
  const dims = emphasis === 'link' || Boolean(StyleSheet.flatten(backgroundStyle)?.backgroundColor);
  const bodyStyle = ({pressed, hovered}: PressState) => [
    styles.body,
    buttonBackgroundStyle(theme, size, emphasis, type, pressed ? 'active' : hovered ? 'hover' : 'default'),
    backgroundStyle,
    props.buttonContainerStyle,
    dims && (pressed ? styles.pressed : hovered && styles.hovered),
  ];

  const label = props.renderLabelAsMarkdown ? (
    <ButtonMarkdownText value={text} baseStyle={labelStyle} />
  ) : (
    <Text numberOfLines={2} style={labelStyle}>
      {text}
    </Text>
  );

  return (
    <PressArea
      ref={props.ref}
      onPress={() => props.onPress()}
      disabled={props.disabled}
      hitSlop={props.hitSlop}
      style={bodyStyle}
      accessibilityLabel={props.accessibilityLabel ?? (props.renderLabelAsMarkdown ? undefined : text)}
      aria-busy={showLoader}
      testID={props.testID}
    >
      {props.isIconOnTheRight && label}
      {showLoader && <Loading color={labelStyle.color} size={ICON_SIZES[size]} />}
      {props.iconComponent ??
        (iconName && <VimbraIcon name={iconName} size={ICON_SIZES[size]} color={labelStyle.color} />)}
      {!props.isIconOnTheRight && label}
    </PressArea>
  );
}

function typeOf({disabled, isDestructive, isInverted}: ButtonProps): ButtonType {
  if (disabled) {
    return 'disabled';
  }
  if (isDestructive) {
    return 'destructive';
  }
  return isInverted ? 'inverted' : 'default';
}

const styles = StyleSheet.create({
  body: {flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 7, outlineOffset: 2},
  label: {flexShrink: 1, textAlign: 'center'},
  hovered: {opacity: 0.85},
  pressed: {opacity: 0.72},
});
