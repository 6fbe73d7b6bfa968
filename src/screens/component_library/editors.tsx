import {useState, type ReactElement} from 'react';

import {BoolSetting} from '@/components/forms/bool_setting';
import {TextSetting} from '@/components/forms/text_setting';
import {Screens} from '@/constants/screens';

import {Choice} from './choice';

/** A prop's value, and the row that edits it. */
export type Edited<Value> = {name: string; value: Value; row: ReactElement};

const ALL = 'ALL';

export function useStringProp(name: string, initial: string, multiline = false): Edited<string> {
  const [value, setValue] = useState(initial);
  return {name, value, row: <TextSetting {...rowOf(name)} value={value} onChange={setValue} multiline={multiline} />};
}

export function useNumberProp(name: string, initial: number): Edited<number | undefined> {
  const [typed, setTyped] = useState(initial);
  const value = Number.isNaN(typed) ? undefined : typed;
  const read = (text: string) => setTyped(parseInt(text, 10));
  return {
    name,
    value,
    row: <TextSetting {...rowOf(name)} value={value?.toString()} onChange={read} keyboardType='numeric' />,
  };
}

export function useBooleanProp(name: string, initial = false): Edited<boolean> {
  const [value, setValue] = useState(initial);
  return {name, value, row: <BoolSetting {...rowOf(name)} value={value} onChange={setValue} />};
}

/** A prop with fixed values. Its `value` lists the chosen one, or all of them. */
export function useDropdownProp<const Value extends string>(
  name: string,
  initial: NoInfer<Value>,
  values: readonly Value[],
): Edited<readonly Value[]> {
  const [chosen, setChosen] = useState<Value | typeof ALL>(initial);
  return {
    name,
    value: values.filter((value) => chosen === ALL || chosen === value),
    row: <Choice label={name} values={[ALL, ...values]} value={chosen} onChange={setChosen} />,
  };
}

function rowOf(name: string) {
  return {label: name, location: Screens.COMPONENT_LIBRARY, testID: `${name}.input`};
}
