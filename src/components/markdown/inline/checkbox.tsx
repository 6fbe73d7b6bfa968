import {createContext, useContext} from 'react';
import {Text} from 'react-native';

import {VimbraIcon} from '@/components/vimbra_icon';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

/** Nobody can press it, but by its role a browser would stop there at each Tab. */
const NO_TAB_STOP = {tabIndex: -1};

/** What is to be done, by which a screen reader calls the mark. */
export const TaskText = createContext('');

/** The mark before an item of a task list. It only shows: the message says whether it is checked. */
export function Checkbox({isChecked}: {isChecked: boolean}) {
  const color = dimmedColor(useTheme());
  return (
    <Text role='checkbox' aria-label={useContext(TaskText)} aria-checked={isChecked} aria-disabled {...NO_TAB_STOP}>
      <VimbraIcon name={isChecked ? 'checkbox-marked' : 'checkbox-blank-outline'} size={16} color={color} />{' '}
    </Text>
  );
}
