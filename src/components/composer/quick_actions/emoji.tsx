import {useIntl} from 'react-intl';

import {openEmojiPicker} from '@/managers/navigation/openers';
import {afterSheet} from '@/managers/navigation/sheet';
import {device} from '@/platform/device';
import {startDetached} from '@/utils/detached';

import {isEmojiPickerActive} from '../keyboard/context';
import {useKeyboardState} from '../keyboard/state';
import {useInsertEmoji} from '../keyboard/use_insert_emoji';
import {QuickActionButton} from './quick_action_button';

/** Opens and closes the emoji picker in the keyboard's place. On a desktop, it opens at the button for one emoji. */
export function EmojiQuickAction({testID}: {testID: string}) {
  const intl = useIntl();
  const {stateContext, stateMachine, inputRef} = useKeyboardState();
  const insert = useInsertEmoji();

  function pick(name: string) {
    insert(name);
    startDetached(
      afterSheet(() => inputRef.current?.focus()),
      'Going on writing after an emoji',
    );
  }

  function toggle() {
    if (device.isDesk()) {
      openEmojiPicker(pick);
    } else if (isEmojiPickerActive(stateContext)) {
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
