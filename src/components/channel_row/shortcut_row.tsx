import type {ReactNode} from 'react';
import {Text, View} from 'react-native';

import {getStyleSheet, nameStyle, type RowLook, rowStyle} from '@/components/channel_row/styles';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {type IconName, VimbraIcon} from '@/components/vimbra_icon';
import type {Theme} from '@/constants/themes';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

type Props = RowLook & {
  icon: IconName;
  label: string;
  accessibilityLabel?: string;
  /** Left out where the row is part of something else that takes the press. */
  onPress?: () => unknown;
  /** Stands at the end of the row. */
  children?: ReactNode;
  testID: string;
};

/** Looks like the row of a channel, but leads to another screen, such as the threads. */
export function ShortcutRow({icon, label, accessibilityLabel, onPress, children, testID, ...look}: Props) {
  const theme = useTheme();
  const styles = getStyleSheet(theme);
  const Frame = onPress ? TouchFeedback : View;
  return (
    <Frame
      {...(onPress && {litOnHover: !look.isActive, onPress: () => onPress(), activeOpacity: 0.72})}
      style={rowStyle(theme, {isActive: look.isActive, isOnHome: !look.isOnCenterBg})}
      accessibilityLabel={accessibilityLabel}
      aria-selected={look.isActive || undefined}
      testID={testID}
    >
      <VimbraIcon name={icon} color={iconColor(theme, look)} style={styles.icon} />
      <Text numberOfLines={1} style={[nameStyle(theme, look), styles.label]}>
        {label}
      </Text>
      {children}
    </Frame>
  );
}

function iconColor(theme: Theme, {isActive, isUnread, isOnCenterBg}: RowLook) {
  return isOnCenterBg ? dimmedColor(theme) : changeOpacity(theme.sidebarText, isActive || isUnread ? 1 : 0.5);
}
