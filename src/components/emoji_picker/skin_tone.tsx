import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';
import {View, type StyleProp, type ViewStyle} from 'react-native';
import Animated, {FadeIn} from 'react-native-reanimated';

import {savePreferredSkinTone} from '@/actions/remote/preference';
import {PressableOpacity} from '@/components/press/pressable_opacity';
import {Tooltip} from '@/components/tutorial/tooltip';
import {useTutorialOnce} from '@/components/tutorial/use_tutorial_once';
import {Preferences} from '@/constants/preference';
import type {Theme} from '@/constants/themes';
import {Tutorial} from '@/constants/tutorial';
import {useServerUrl} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {useIsTablet} from '@/platform/device';
import {useDropSecondPress} from '@/platform/focus';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {withSkinTone} from '@/utils/emoji/names';
import {skinCodes} from '@/utils/emoji/tables';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {FormattedText} from '../formatted_text';
import {VimbraIcon} from '../vimbra_icon';
import {TouchableEmoji} from './cells';

const TITLE = {id: 'default_skin_tone', defaultMessage: 'Default Skin Tone'};

/** Labels for a screen reader. Each key is the ending of the emoji names in that tone. */
const TONE_LABELS: Record<string, MessageDescriptor> = defineMessages({
  default: {id: 'emoji_skin.default', defaultMessage: 'Default skin tone'},
  light_skin_tone: {id: 'emoji_skin.light_skin_tone', defaultMessage: 'Light skin tone'},
  medium_light_skin_tone: {id: 'emoji_skin.medium_light_skin_tone', defaultMessage: 'Medium light skin tone'},
  medium_skin_tone: {id: 'emoji_skin.medium_skin_tone', defaultMessage: 'Medium skin tone'},
  medium_dark_skin_tone: {id: 'emoji_skin.medium_dark_skin_tone', defaultMessage: 'Medium dark skin tone'},
  dark_skin_tone: {id: 'emoji_skin.dark_skin_tone', defaultMessage: 'Dark skin tone'},
});

export function SkinToneButton({skinTone, onPress}: {skinTone: string; onPress: () => void}) {
  const styles = getStyles(useTheme());
  const hint = useTutorialOnce(Tutorial.EMOJI_SKIN_SELECTOR);
  return (
    <Tooltip
      visible={hint.visible}
      onClose={hint.close}
      placement='top'
      width={330}
      content={<SkinSelectorTooltip onClose={hint.close} />}
    >
      <TouchableEmoji
        name={withSkinTone('hand', skinTone)}
        size={28}
        onPress={onPress}
        accessibilityLabel={useIntl().formatMessage(TITLE)}
        style={styles.hand}
      />
    </Tooltip>
  );
}

type SelectorProps = {selected: string; onDone: () => void; style: StyleProp<ViewStyle>};

export function SkinSelector({selected, onDone, style}: SelectorProps) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const serverUrl = useServerUrl();
  const isTablet = useIsTablet();
  useDropSecondPress();
  const choose = usePreventDoubleTap(async (skinTone: string) => {
    await tellingFailure(savePreferredSkinTone(serverUrl, skinTone));
    onDone();
  });
  const close = <CloseButton size={24} theme={theme} onPress={onDone} />;
  return (
    <Animated.View entering={FadeIn} style={style}>
      {!isTablet && close}
      <FormattedText {...TITLE} style={styles.label} />
      <View role='radiogroup' aria-label={intl.formatMessage(TITLE)} style={styles.tones}>
        {[...skinCodes].map(([skinTone, ending]) => (
          <TouchableEmoji
            key={skinTone}
            name={withSkinTone('hand', skinTone)}
            size={28}
            role='radio'
            accessibilityLabel={intl.formatMessage(TONE_LABELS[ending])}
            aria-checked={skinTone === selected}
            onPress={() => choose(skinTone)}
            style={[styles.hand, skinTone === selected && styles.selected]}
          />
        ))}
      </View>
      {isTablet && close}
    </Animated.View>
  );
}

function SkinSelectorTooltip({onClose}: {onClose: () => void}) {
  // The bubble is white in every theme.
  const theme = Preferences.THEMES.denim;
  const styles = getStyles(theme);
  return (
    <View style={styles.hint}>
      <View style={styles.hintHead}>
        <FormattedText
          id='skintone_selector.tooltip.title'
          defaultMessage='Choose your default skin tone'
          style={styles.hintTitle}
        />
        <CloseButton size={18} theme={theme} onPress={onClose} />
      </View>
      <FormattedText
        id='skintone_selector.tooltip.description'
        defaultMessage='You can now choose the skin tone you prefer to use for your emojis.'
        style={styles.hintText}
      />
    </View>
  );
}

function CloseButton({size, theme, onPress}: {size: number; theme: Theme; onPress: () => void}) {
  const label = useIntl().formatMessage({id: 'channel_info.close', defaultMessage: 'Close'});
  return (
    <PressableOpacity onPress={onPress} hitSlop={10} accessibilityLabel={label}>
      <VimbraIcon name='close' size={size} color={dimmedColor(theme)} />
    </PressableOpacity>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  hand: {width: 40, height: 40, flexShrink: 1},
  selected: {backgroundColor: changeOpacity(theme.buttonBg, 0.08)},
  label: {...typography('Body', 75, 'SemiBold'), maxWidth: 60, color: theme.centerChannelColor},
  tones: {flex: 1, flexDirection: 'row', justifyContent: 'space-between'},
  hint: {gap: 8, paddingVertical: 16, paddingHorizontal: 20},
  hintHead: {flexDirection: 'row', alignItems: 'center'},
  hintTitle: {...typography('Body', 200, 'SemiBold'), flex: 1, color: theme.centerChannelColor},
  hintText: {...typography('Body', 200), color: theme.centerChannelColor},
}));
