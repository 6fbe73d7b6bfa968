import {FloatingSelector} from '@/components/forms/floating_selector';
import {Screens} from '@/constants/screens';
import type {SelectorOption} from '@/managers/navigation/callbacks';

type Props<Value extends string> = {
  label: string;
  values: readonly Value[];
  /** If not given, each value is shown as it is. */
  texts?: Record<Value, string>;
  value: Value;
  onChange: (value: Value) => void;
};

export function Choice<Value extends string>({label, values, texts, value, onChange}: Props<Value>) {
  function select(selection: SelectorOption | SelectorOption[]) {
    const [option] = [selection].flat();
    onChange(values.find((offered) => offered === option.value) ?? value);
  }
  return (
    <FloatingSelector
      label={label}
      options={values.map((offered) => ({value: offered, text: texts?.[offered] ?? offered}))}
      selected={value}
      onSelected={select}
      location={Screens.COMPONENT_LIBRARY}
      testID={`${label}.input`}
    />
  );
}
