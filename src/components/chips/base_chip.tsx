import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {Text, useWindowDimensions, View} from 'react-native';
import Animated, {FadeIn} from 'react-native-reanimated';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {nonBreakingString} from '@/utils/text';

import {VimbraIcon} from '../vimbra_icon';

export const CHIP_HEIGHT = 24;

export type ChipActionIcon = 'remove' | 'downArrow';

type BaseChipProps = {
  label: string;
  prefix?: ReactNode;
  onPress?: () => void;
  /** Without a handler of its own the icon is just a part of the chip. */
  action?: {icon: ChipActionIcon; onPress?: () => void};
  type?: 'normal' | 'link' | 'danger';
  boldText?: boolean;
  /** The greatest width of the label. */
  maxWidth?: number;
  showAnimation?: boolean;
  testID?: string;
};

const FADE_IN = FadeIn.duration(100);

export function BaseChip({
  label,
  prefix,
  onPress,
  action,
  type,
  boldText,
  maxWidth,
  showAnimation,
  testID,
}: BaseChipProps) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const {width} = useWindowDimensions();
  const isRemove = action?.icon === 'remove';
  const icon = action && <VimbraIcon name={isRemove ? 'close-circle' : 'chevron-down'} size={16} style={styles.icon} />;
  const labelStyle = [
    styles.label,
    {maxWidth: maxWidth ?? width * 0.7, marginLeft: prefix ? 5 : 7, marginRight: action ? 0 : 7},
    boldText && styles.bold,
    type === 'link' && styles.link,
    type === 'danger' && styles.danger,
  ];
  const content = (
    <>
      {prefix}
      <Text numberOfLines={1} style={labelStyle} testID={testID && `${testID}.display_name`}>
        {nonBreakingString(label)}
      </Text>
      {!action?.onPress && icon}
    </>
  );

  return (
    <Animated.View
      entering={showAnimation ? FADE_IN : undefined}
      style={[styles.chip, type === 'danger' && styles.dangerChip]}
      testID={testID}
    >
      {onPress ? (
        <TouchFeedback onPress={() => onPress()} style={styles.content} testID={testID && `${testID}.chip_button`}>
          {content}
        </TouchFeedback>
      ) : (
        <View style={styles.content}>{content}</View>
      )}
      {action?.onPress && (
        <TouchFeedback
          onPress={() => action.onPress?.()}
          hitSlop={8}
          accessibilityLabel={
            isRemove
              ? intl.formatMessage({id: 'generic.remove_item', defaultMessage: 'Remove {name}'}, {name: label})
              : label
          }
          testID={testID && `${testID}.${action.icon}.button`}
        >
          {icon}
        </TouchFeedback>
      )}
    </Animated.View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  chip: {
    minHeight: CHIP_HEIGHT,
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    padding: 2,
    borderRadius: 16,
    backgroundColor: changeOpacity(theme.centerChannelColor, 0.08),
  },
  dangerChip: {backgroundColor: changeOpacity(theme.dndIndicator, 0.08)},
  content: {flexShrink: 1, flexDirection: 'row', alignItems: 'center', borderRadius: 16, outlineOffset: 1},
  label: {...typography('Body', 100), flexShrink: 1, color: theme.centerChannelColor},
  bold: typography('Body', 100, 'SemiBold'),
  link: {color: theme.linkColor},
  danger: {color: theme.dndIndicator},
  icon: {marginLeft: 5, marginRight: 4, color: dimmedColor(theme)},
}));
