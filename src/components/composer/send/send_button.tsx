import {useIntl} from 'react-intl';
import {StyleSheet} from 'react-native';

import {TouchFeedback} from '@/components/press/touch_feedback';
import {Tooltip} from '@/components/tutorial/tooltip';
import {TooltipHint} from '@/components/tutorial/tooltip_hint';
import {useTutorialOnce} from '@/components/tutorial/use_tutorial_once';
import {VimbraIcon} from '@/components/vimbra_icon';
import {Tutorial} from '@/constants/tutorial';
import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

import {useKeyboardState} from '../keyboard/state';

const HINT = {
  id: 'scheduled_post.feature_tooltip',
  defaultMessage: 'Type a message and long press the send button to schedule it for a later time.',
};

type Props = {
  disabled: boolean;
  sendMessage: () => void;
  /** Left out where nothing can be scheduled. */
  showScheduledPostOptions?: () => void;
  testID: string;
};

/**
 * Sends at a press, and offers to schedule at a long one. A hint explains that once, and whenever a mouse rests here.
 */
export function SendButton({disabled, sendMessage, showScheduledPostOptions, testID}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const hint = useTutorialOnce(Tutorial.SCHEDULED_POST);
  const isOnTop = useKeyboardState().enabled;
  const label = intl.formatMessage({id: 'send_message.confirm.send', defaultMessage: 'Send'});
  return (
    <Tooltip
      visible={hint.visible && showScheduledPostOptions !== undefined && isOnTop}
      onClose={hint.close}
      placement='top'
      width={250}
      content={
        <TooltipHint picture='clock-send-outline' message={HINT} onClose={hint.close} testID='scheduled_post.tooltip' />
      }
    >
      <TouchFeedback
        disabled={disabled}
        onPress={sendMessage}
        onLongPress={showScheduledPostOptions}
        hitSlop={8}
        style={[styles.button, {backgroundColor: changeOpacity(theme.buttonBg, disabled ? 0.3 : 1)}]}
        accessibilityLabel={label}
        {...(showScheduledPostOptions && {dataSet: {tooltip: `${label}\n${intl.formatMessage(HINT)}`}})}
        testID={`${testID}.send.button${disabled ? '.disabled' : ''}`}
      >
        <VimbraIcon name='send' size={24} color={changeOpacity(theme.buttonColor, disabled ? 0.5 : 1)} />
      </TouchFeedback>
    </Tooltip>
  );
}

const styles = StyleSheet.create({
  button: {alignItems: 'center', justifyContent: 'center', width: 80, height: 32, borderRadius: 4, outlineOffset: 2},
});
