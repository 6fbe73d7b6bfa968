import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {Tooltip} from '@/components/tooltip';
import {TouchFeedback} from '@/components/touch_feedback';
import {useTutorialOnce} from '@/components/use_tutorial_once';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Preferences} from '@/constants/preferences';
import {Tutorial} from '@/constants/tutorial';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

import {useKeyboardState} from '../keyboard/state';

type Props = {
  disabled: boolean;
  sendMessage: () => void;
  scheduledPostEnabled: boolean;
  showScheduledPostOptions: () => void;
  testID: string;
};

/** A press sends, and a long press schedules, which a hint teaches once. */
export function SendButton({disabled, sendMessage, scheduledPostEnabled, showScheduledPostOptions, testID}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const hint = useTutorialOnce(Tutorial.SCHEDULED_POST);
  const isOnTop = useKeyboardState().enabled;
  return (
    <Tooltip
      visible={hint.visible && scheduledPostEnabled && isOnTop}
      onClose={hint.close}
      placement='top'
      width={250}
      height={140}
      content={<ScheduledPostTooltip onClose={hint.close} />}
    >
      <TouchFeedback
        disabled={disabled}
        onPress={() => sendMessage()}
        onLongPress={scheduledPostEnabled ? () => showScheduledPostOptions() : undefined}
        hitSlop={8}
        style={[styles.button, {backgroundColor: changeOpacity(theme.buttonBg, disabled ? 0.3 : 1)}]}
        accessibilityLabel={intl.formatMessage({id: 'send_message.confirm.send', defaultMessage: 'Send'})}
        testID={`${testID}.send.button${disabled ? '.disabled' : ''}`}
      >
        <VimbraIcon name='send' size={24} color={changeOpacity(theme.buttonColor, disabled ? 0.5 : 1)} />
      </TouchFeedback>
    </Tooltip>
  );
}

function ScheduledPostTooltip({onClose}: {onClose: () => void}) {
  const intl = useIntl();
  return (
    <View style={styles.hint} testID='scheduled_post_tutorial_tooltip'>
      <VimbraIcon name='clock-send-outline' size={36} color={HINT_THEME.centerChannelColor} />
      <FormattedText
        id='scheduled_post.feature_tooltip'
        defaultMessage='Type a message and long press the send button to schedule it for a later time.'
        style={styles.hintText}
        testID='scheduled_post.tooltip.description'
      />
      <TouchFeedback
        onPress={onClose}
        hitSlop={10}
        style={styles.close}
        accessibilityLabel={intl.formatMessage({id: 'channel_info.close', defaultMessage: 'Close'})}
        testID='scheduled_post.tooltip.close.button'
      >
        <VimbraIcon name='close' size={18} color={changeOpacity(HINT_THEME.centerChannelColor, 0.56)} />
      </TouchFeedback>
    </View>
  );
}

/** The bubble is white in every theme. */
const HINT_THEME = Preferences.THEMES.denim;

const styles = StyleSheet.create({
  button: {alignItems: 'center', justifyContent: 'center', width: 80, height: 32, borderRadius: 4, outlineOffset: 2},
  hint: {flex: 1, alignItems: 'center', justifyContent: 'center', gap: 4, paddingHorizontal: 8},
  hintText: {...typography('Heading', 200), lineHeight: 20, textAlign: 'center', color: HINT_THEME.centerChannelColor},
  close: {position: 'absolute', top: 10, right: 10},
});
