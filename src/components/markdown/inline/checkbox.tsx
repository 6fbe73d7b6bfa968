import {createContext, useContext} from 'react';
import {Text} from 'react-native';

import {VimbraIcon} from '@/components/vimbra_icon';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

import {directionOf} from '../renderer/drawn_text';

/** The checkbox cannot be pressed, but because of its role a browser would stop there at each Tab. */
const NO_TAB_STOP = {tabIndex: -1};

/** The icon counts as a letter from left to right, and the first letter decides the direction of a text. */
const RIGHT_TO_LEFT_MARK = '\u200f';

/** The text of the task, which a screen reader uses as the name of its checkbox. */
export const TaskText = createContext('');

/** The checkbox of an item in a task list. Only the text of the message decides whether it is checked. */
export function Checkbox({isChecked}: {isChecked: boolean}) {
  const color = dimmedColor(useTheme());
  const task = useContext(TaskText);
  return (
    <Text role='checkbox' aria-label={task} aria-checked={isChecked} aria-disabled {...NO_TAB_STOP}>
      {directionOf(task) && <Text>{RIGHT_TO_LEFT_MARK}</Text>}
      <VimbraIcon name={isChecked ? 'checkbox-marked' : 'checkbox-blank-outline'} size={16} color={color} />{' '}
    </Text>
  );
}
