/*
 * Draws one field of an app's form with the component that suits its type. `FormField` gathers
 * what the kinds have in common into a `Frame` and chooses the component; texts and selects go
 * through helpers that translate between the app's values and what the shared components take.
 * Nothing is stored here: the value comes in as a prop, and each change goes out through
 * `onChange`. A cleared or emptied single value is reported as an empty text.
 */
import {useId} from 'react';

import {BoolSetting} from '@/components/forms/bool_setting';
import {FloatingSelector} from '@/components/forms/floating_selector';
import type {FooterProps} from '@/components/forms/footer';
import {TextSetting} from '@/components/forms/text_setting';
import {AppFieldTypes} from '@/constants/app';
import type {ScreenName} from '@/constants/screens';
import {DATA_SOURCE_CHANNELS, DATA_SOURCE_DYNAMIC, DATA_SOURCE_USERS} from '@/constants/view';
import type {SelectorOption} from '@/managers/navigation/callbacks';
import type {AppField, AppFormValue, AppSelectOption} from '@/types/app';
import {isRecord} from '@/utils/type_tests';

import {DateField} from './date_field';
import {FormText} from './form_text';
import {RadioField} from './radio_field';
import {chosenValues} from './values';

type Props = {
  field: AppField;
  value: AppFormValue | undefined;
  errorText?: string;
  onChange: (value: AppFormValue) => void;
  /** Gives undefined when the options could not be fetched. */
  lookUp: (typed: string) => Promise<AppSelectOption[] | undefined>;
  location: ScreenName;
};

/** What every kind of field is given. */
export type Frame = FooterProps & {label: string; optional: boolean; onClear?: () => void; testID: string};

const {BOOL, CHANNEL, DATE, DATETIME, DYNAMIC_SELECT, MARKDOWN, RADIO, STATIC_SELECT, TEXT, USER} = AppFieldTypes;

/**
 * These limits apply when the field names none, or names 0.
 */
const LONG_TEXT = 3000;
const SHORT_TEXT = 150;

/**
 * A static select is missing on purpose of the lookup: it gets undefined as its data source and
 * brings its own options.
 */
const DATA_SOURCES = new Map<string | undefined, string>([
  [CHANNEL, DATA_SOURCE_CHANNELS],
  [DYNAMIC_SELECT, DATA_SOURCE_DYNAMIC],
  [USER, DATA_SOURCE_USERS],
]);

/**
 * Subtypes that aren't listed give undefined, which leaves the choice of keyboard to
 * `TextSetting`.
 */
const KEYBOARDS = new Map<string | undefined, 'email-address' | 'numeric' | 'phone-pad' | 'url'>([
  ['email', 'email-address'],
  ['number', 'numeric'],
  ['tel', 'phone-pad'],
  ['url', 'url'],
]);

export function FormField(props: Props) {
  const {field, value, errorText, onChange, location} = props;
  const errorId = useId();
  // `onClear` is there only while `canClear` finds something to clear, so its presence also tells
  // the component whether to offer the button.
  const frame: Frame = {
    label: field.modal_label || field.label || '',
    helpText: field.description,
    errorText,
    errorId,
    optional: !field.is_required,
    disabled: field.readonly,
    onClear: canClear(field, value) ? () => onChange('') : undefined,
    location,
    testID: `AppFormElement.${field.name}`,
  };
  // A type that isn't handled draws nothing, so one unknown field doesn't keep the rest of the
  // form from showing.
  switch (field.type) {
    case TEXT:
      return <TextField {...props} frame={frame} />;
    case CHANNEL:
    case DYNAMIC_SELECT:
    case STATIC_SELECT:
    case USER:
      return <SelectField {...props} frame={frame} />;
    case BOOL:
      // The comparison turns an untouched field into a switch that is off, as its value is
      // undefined.
      return <BoolSetting {...frame} value={value === true} onChange={onChange} placeholder={field.hint} />;
    case RADIO:
      return <RadioField {...frame} options={field.options ?? []} value={value} onChange={onChange} />;
    case DATE:
    case DATETIME:
      // Joining makes a single text of the value, and an empty one when nothing is chosen, so
      // `DateField` need not deal with undefined.
      return <DateField {...frame} field={field} value={chosenValues(value).join('')} onChange={onChange} />;
    case MARKDOWN:
      return <FormText value={field.description} location={location} />;
    default:
      return null;
  }
}

function TextField({field, value, onChange, frame}: Props & {frame: Frame}) {
  const {subtype, max_length} = field;
  const isLong = subtype === 'textarea';
  const isSecret = subtype === 'password';
  return (
    <TextSetting
      {...frame}
      value={chosenValues(value).join('')}
      onChange={onChange}
      placeholder={field.hint}
      maxLength={max_length || (isLong ? LONG_TEXT : SHORT_TEXT)}
      multiline={isLong}
      keyboardType={KEYBOARDS.get(subtype)}
      secureTextEntry={isSecret}
      textContentType={isSecret ? 'oneTimeCode' : undefined}
    />
  );
}

function SelectField({field, value, onChange, lookUp, frame}: Props & {frame: Frame}) {
  const {type, multiselect, options = []} = field;
  const chosen = chosenValues(value);
  // `FloatingSelector` finds the names of users and channels by itself.
  const known = type === STATIC_SELECT ? options : type === DYNAMIC_SELECT ? [value].flat().filter(isOption) : [];

  function select(selection: SelectorOption | SelectorOption[]) {
    // `flat` makes a list of a single selection too. The selector's `text` is the app's `label`,
    // so the names are swapped here and swapped back where options are handed to the selector.
    const picked = [selection].flat().map(({text, value: id}) => ({label: text, value: id}));
    // A multiple choice keeps its list even when it is empty, while a single one becomes the
    // option itself, or `''` when nothing was picked.
    onChange(multiselect ? picked : (picked.at(0) ?? ''));
  }

  // When `lookUp` gives undefined after a failure, the optional call passes it on, so the selector
  // can tell a failure from an empty list.
  return (
    <FloatingSelector
      {...frame}
      dataSource={DATA_SOURCES.get(type)}
      options={known.map(({label = '', value: id = ''}) => ({text: label, value: id}))}
      getDynamicOptions={
        type === DYNAMIC_SELECT
          ? async (typed) => (await lookUp(typed))?.map(({label = '', value: id = ''}) => ({text: label, value: id}))
          : undefined
      }
      selected={multiselect ? chosen : (chosen.at(0) ?? '')}
      onSelected={select}
      isMultiselect={multiselect}
      placeholder={field.hint}
    />
  );
}

/** Whether the field needs a button to clear it. Texts, switches and multiple choices are emptied in their own way. */
function canClear({type, is_required, readonly, multiselect}: AppField, value: AppFormValue | undefined): boolean {
  // That leaves dates, radio buttons and single selects, which get the button when they are
  // optional, can be changed and hold a value.
  const hasOwnWay = type === TEXT || type === BOOL || multiselect;
  return !hasOwnWay && !is_required && !readonly && chosenValues(value).length > 0;
}

/**
 * Options are records, while texts, switches and undefined are not; this is what picks the chosen
 * options out of a dynamic select's value.
 */
function isOption(value: AppFormValue | undefined): value is AppSelectOption {
  return isRecord(value);
}
