import {useIntl} from 'react-intl';

import {type TextSetters, useKeyboardState} from '../keyboard/state';
import {QuickActionButton} from './quick_action_button';

const SIGNS = {
  at: {sign: '@', icon: 'at', label: {id: 'post_draft.mention', defaultMessage: 'Mention someone'}},
  slash: {
    sign: '/',
    icon: 'slash-forward-box-outline',
    label: {id: 'post_draft.command', defaultMessage: 'Run a command'},
  },
} as const;

type Props = {
  inputType: keyof typeof SIGNS;
  value: string;
  updateValue: TextSetters['updateValue'];
  disabled: boolean;
  testID: string;
};

/** Inserts a sign at the cursor, such as "@", that makes suggestions appear. */
export function InputQuickAction({inputType, value, updateValue, ...button}: Props) {
  const intl = useIntl();
  const {inputRef, stateContext, stateMachine, updateCursorPosition} = useKeyboardState();
  const {sign, icon, label} = SIGNS[inputType];

  function insert() {
    const cursor = stateContext.cursorPosition.get();
    const [before, after] = [value.slice(0, cursor), value.slice(cursor)];
    const followsLastWord = !after && /\S$/.test(before);
    const head = before + (followsLastWord ? ' ' : '') + sign;
    updateValue(head + after);
    stateMachine.onUserCloseEmoji();
    inputRef.current?.focus();
    inputRef.current?.setSelection(head.length, head.length);
    updateCursorPosition(head.length);
  }

  return <QuickActionButton {...button} icon={icon} label={intl.formatMessage(label)} onPress={insert} />;
}
