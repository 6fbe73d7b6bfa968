import {useIntl} from 'react-intl';

import {useKeyboardState} from '../keyboard/state';
import {QuickActionButton} from './quick_action_button';

/** Opens the emoji picker in the keyboard's place, and closes it. */
export function EmojiQuickAction({testID}: {testID: string}) {
  const intl = useIntl();
  const {stateMachine, inputRef} = useKeyboardState();

  function toggle() {
    if (stateMachine.isEmojiPickerActive()) {
      stateMachine.onUserCloseEmoji();
    } else {
      stateMachine.onUserOpenEmoji();
      inputRef.current?.blur();
    }
  }

  return (
    <QuickActionButton
      icon='emoticon-happy-outline'
      label={intl.formatMessage({id: 'emoji_picker.open', defaultMessage: 'Add emoji'})}
      onPress={toggle}
      testID={testID}
    />
  );
}
