import {StyleSheet, Text} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {Loading} from '@/components/states/loading';
import {VimbraIcon, type IconName} from '@/components/vimbra_icon';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

export type NavigationButtonProps = {
  onPress: () => void;
  text?: string;
  iconName?: IconName;
  iconSize?: number;
  /** 0 and '' show nothing. */
  count?: number | string;
  color?: string;
  disabled?: boolean;
  /** The action of the last press is still running. */
  isBusy?: boolean;
  borderless?: boolean;
  rippleRadius?: number;
  /** Needed by a button without `text`. */
  accessibilityLabel?: string;
  testID?: string;
};

const HIT_SLOP = {top: 20, bottom: 5, left: 5, right: 5};

/** A button of a screen's header. */
export function NavigationButton({
  text,
  iconName,
  iconSize = 20,
  count,
  color,
  borderless = true,
  rippleRadius = 20,
  isBusy,
  ...props
}: NavigationButtonProps) {
  const theme = useTheme();
  const fullColor = color ?? theme.sidebarHeaderTextColor;
  const tint = {color: props.disabled ? changeOpacity(fullColor, 0.32) : fullColor};
  return (
    <TouchFeedback
      {...props}
      aria-busy={isBusy}
      litOnHover
      isFlush={Boolean(text)}
      activeOpacity={0.72}
      hitSlop={HIT_SLOP}
      android_ripple={{borderless, radius: rippleRadius}}
      style={styles.button}
    >
      {isBusy && <Loading size='small' color={fullColor} containerStyle={styles.busy} />}
      {Boolean(text) && <Text style={[styles.text, tint]}>{text}</Text>}
      {iconName && <VimbraIcon name={iconName} size={iconSize} style={[styles.icon, tint]} />}
      {Boolean(count) && <Text style={[styles.text, tint]}>{count}</Text>}
    </TouchFeedback>
  );
}

const styles = StyleSheet.create({
  button: {flexDirection: 'row', alignItems: 'center', borderRadius: 4, outlineOffset: 2},
  busy: {marginRight: 8},
  text: typography('Body', 200),
  icon: {padding: 5},
});
