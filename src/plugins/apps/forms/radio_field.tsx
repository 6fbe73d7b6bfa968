/*
 * Draws a choice between options as a group of radio buttons, with its label above and its help or
 * error text below. The chosen value comes from the parent, and a press only reports the option's
 * value through `onChange`, so the mark moves when the parent passes the new value back.
 */
import {View} from 'react-native';

import {describedBy} from '@/components/forms/described_by';
import {Footer} from '@/components/forms/footer';
import {Label} from '@/components/forms/label';
import {OptionItem} from '@/components/option_item';
import {MAX_DRAWN_PARTS} from '@/constants/view';
import type {AppFormValue, AppSelectOption} from '@/types/app';

import type {Frame} from './field';

type Props = Frame & {
  options: AppSelectOption[];
  value: AppFormValue | undefined;
  onChange: (value: string) => void;
};

/**
 * What remains in `footer` is used twice: `describedBy` links the group to the texts, and `Footer`
 * draws them.
 */
export function RadioField({options, value: chosen, onChange, label, optional, onClear, testID, ...footer}: Props) {
  // Options beyond `MAX_DRAWN_PARTS` are not drawn, so if one of those is the chosen value, no
  // button appears marked.
  return (
    <View testID={testID}>
      <Label label={label} optional={optional} onClear={onClear} testID={testID} />
      <View role='radiogroup' aria-label={label} {...describedBy(footer)}>
        {options.slice(0, MAX_DRAWN_PARTS).map(({label: text = '', value = ''}) => (
          <OptionItem
            key={value}
            type='radio'
            label={text}
            selected={value === chosen}
            disabled={footer.disabled}
            action={() => onChange(value)}
            testID={`${testID}.radio.${value}.button`}
          />
        ))}
      </View>
      <Footer {...footer} />
    </View>
  );
}
