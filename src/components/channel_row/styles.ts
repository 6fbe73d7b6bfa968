import {StyleSheet} from 'react-native';

import type {Theme} from '@/constants/themes';
import {HOME_PADDING} from '@/constants/view';
import {changeOpacity} from '@/theme/colors';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';

const ROW_HEIGHT = 40;
const ROW_HEIGHT_WITH_TEAM = 58;

const ACTIVE_BORDER = 5;

/** The state of a row, as far as it decides how name and icon look. */
export type RowLook = {isUnread?: boolean; isMuted?: boolean; isActive?: boolean; isOnCenterBg?: boolean};

const textStyle = StyleSheet.create({
  bold: typography('Body', 200, 'SemiBold'),
  regular: typography('Body', 200),
});

/** Shared by the rows of channels and the shortcuts above them. */
export const getStyleSheet = makeStyleSheetFromTheme((theme) => ({
  container: {flexDirection: 'row', alignItems: 'center', minHeight: ROW_HEIGHT},
  withTeam: {minHeight: ROW_HEIGHT_WITH_TEAM},
  activeItem: {
    borderLeftWidth: ACTIVE_BORDER,
    borderLeftColor: theme.sidebarTextActiveBorder,
    backgroundColor: changeOpacity(theme.sidebarTextActiveColor, 0.1),
  },
  activeOnHome: {paddingLeft: HOME_PADDING.paddingLeft - ACTIVE_BORDER},
  icon: {marginRight: 12},
  filler: {flex: 1},
  // Keeps a name in right-to-left letters beside its icon.
  label: {flex: 1, textAlign: 'left'},
  badge: {position: 'relative', top: 0, left: 0, marginLeft: 4, borderColor: theme.sidebarBg},
  badgeOnCenterBg: {borderColor: theme.centerChannelBg},
  mutedBadge: {opacity: 0.64},
  hasCall: {marginLeft: 4},
}));

export function rowStyle(theme: Theme, {isActive, isOnHome}: {isActive?: boolean; isOnHome?: boolean}) {
  const styles = getStyleSheet(theme);
  return [styles.container, isOnHome && HOME_PADDING, isActive && [styles.activeItem, isOnHome && styles.activeOnHome]];
}

export function nameStyle(theme: Theme, look: RowLook) {
  return [look.isUnread && !look.isMuted ? textStyle.bold : textStyle.regular, {color: nameColor(theme, look)}];
}

export function nameColor(theme: Theme, {isUnread, isMuted, isActive, isOnCenterBg}: RowLook): string {
  const full = isOnCenterBg ? theme.centerChannelColor : theme.sidebarText;
  if (isMuted) {
    return changeOpacity(full, isOnCenterBg ? 0.75 : 0.64);
  }
  if (isOnCenterBg || isActive) {
    return full;
  }
  return isUnread ? theme.sidebarUnreadText : changeOpacity(full, 0.72);
}
