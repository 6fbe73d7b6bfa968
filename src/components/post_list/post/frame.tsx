import type {ReactNode} from 'react';
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native';

import {HeldRow} from '@/components/press/held_row';
import {otherWaysToLongPress} from '@/components/press/long_press';
import {TouchFeedback} from '@/components/press/touch_feedback';
import type {Theme} from '@/constants/themes';
import {PROFILE_PICTURE_SIZE} from '@/constants/view';
import {device} from '@/platform/device';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {oncePer} from '@/utils/functions';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {ROOM_FOR_OPTIONS, useOptionsButton} from './options_button';
import {useTextSelecting} from './use_text_selecting';

type Props = {
  /** What a screen reader says of the row; its texts and buttons can still be read one by one. */
  label: string;
  /** A row without an avatar continues the row above it. */
  avatar?: ReactNode;
  /** Dims the avatar. */
  isUnsent?: boolean;
  above?: ReactNode;
  /** Lies over the whole row. */
  overlay?: ReactNode;
  onPress?: () => unknown;
  onLongPress: () => unknown;
  hasOptionsButton?: boolean;
  /** The list was opened for this post. */
  isFound?: boolean;
  style?: StyleProp<ViewStyle>;
  testID: string;
  children: ReactNode;
};

export const ROW_PADDING = 16;
export const AVATAR_COLUMN_WIDTH = PROFILE_PICTURE_SIZE + 10;

/** The pressable row of a post: a column for the avatar, and one for all else. */
export function PostFrame({
  label,
  avatar,
  isUnsent,
  above,
  overlay,
  onPress,
  onLongPress,
  hasOptionsButton,
  isFound,
  style,
  testID,
  children,
}: Props) {
  const press = () => onPress?.();
  // During a long press, a phone's browser also asks for its menu, which must not count as a second press.
  const showOptions = usePreventDoubleTap(onLongPress);
  const {rowProps, isHovered, button} = useOptionsButton(showOptions);
  const selecting = useTextSelecting();
  // With a mouse, holding the button down selects text.
  const hold = isHovered ? undefined : showOptions;

  return (
    <TouchFeedback
      // These props also catch a long touch that a name or a button inside the row has taken.
      {...otherWaysToLongPress(showOptions, {leavesMenuToBrowser: selecting.hadSelection})}
      {...rowProps}
      type='native'
      role='article'
      accessibilityLabel={label}
      aria-current={isFound || undefined}
      underlayColor={underlayColorOf(useTheme())}
      onPointerDown={selecting.onPointerDown}
      onPress={isHovered ? (event) => selecting.unlessSelecting(event, press) : press}
      onLongPress={hold}
      delayLongPress={200}
      style={[styles.row, device.hasMouse() && styles.besideOptions, Boolean(avatar) && styles.firstRow, style]}
      testID={testID}
    >
      {above}
      <HeldRow value={hold}>
        <View style={styles.columns}>
          {avatar && <View style={[styles.avatar, isUnsent && styles.unsent]}>{avatar}</View>}
          <View style={[styles.content, !avatar && styles.indented]}>{children}</View>
        </View>
      </HeldRow>
      {overlay}
      {hasOptionsButton && button}
    </TouchFeedback>
  );
}

const underlayColorOf = oncePer((theme: Theme) => changeOpacity(theme.centerChannelColor, 0.1));

const styles = StyleSheet.create({
  row: {paddingHorizontal: ROW_PADDING, paddingVertical: 4},
  besideOptions: {paddingRight: ROOM_FOR_OPTIONS},
  firstRow: {paddingTop: 10},
  columns: {flexDirection: 'row'},
  avatar: {width: AVATAR_COLUMN_WIDTH, alignItems: 'flex-start', paddingTop: 3},
  unsent: {opacity: 0.5},
  content: {flex: 1, minWidth: 0},
  indented: {marginLeft: AVATAR_COLUMN_WIDTH},
});
