import {useIntl} from 'react-intl';
import type {StyleProp, ViewStyle} from 'react-native';

import {PressArea, type PressAreaProps} from '@/components/press/press_area';
import {usePressableOpacityStyle} from '@/components/press/pressable_opacity';
import {changeOpacity, readableOnTint} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {spokenEmojiName} from '@/utils/emoji/names';

import {EmojiWrapper} from '../emoji';
import {AnimatedNumber} from './animated_number';
import type {ReactionGroup} from './groups';

const TINT = 0.08;

type Props = Omit<PressAreaProps, 'style' | 'children'> & {
  group: ReactionGroup;
  highlight: boolean;
  style?: StyleProp<ViewStyle>;
};

/** An emoji, and the number of people who reacted with it. */
export function ReactionChip({group: {emojiName, userIds}, highlight, style, ...props}: Props) {
  const styles = getStyles(useTheme());
  const label = useIntl().formatMessage(
    {id: 'reactions.chip', defaultMessage: '{emojiName}, {count, plural, one {# reaction} other {# reactions}}'},
    {emojiName: spokenEmojiName(emojiName), count: userIds.length},
  );
  const chipStyle = usePressableOpacityStyle([styles.chip, style, highlight && styles.highlighted]);
  return (
    <PressArea {...props} style={chipStyle} accessibilityLabel={label}>
      <EmojiWrapper emojiName={emojiName} size={20} testID={`reaction.emoji.${emojiName}`} />
      <AnimatedNumber
        animateToNumber={userIds.length}
        fontStyle={[styles.count, highlight && styles.highlightedCount]}
      />
    </PressArea>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    minHeight: 32,
    minWidth: 55,
    paddingHorizontal: 6,
    borderRadius: 4,
  },
  highlighted: {backgroundColor: changeOpacity(theme.buttonBg, TINT), borderColor: theme.buttonBg},
  count: {...typography('Body', 100, 'SemiBold'), color: changeOpacity(theme.centerChannelColor, 0.8)},
  highlightedCount: {color: readableOnTint(theme, theme.buttonBg, TINT)},
}));
