// Dialogs are the older forms of integrations. They are turned into forms of apps, and shown as those are.
import {AppFieldTypes} from '@/constants/app';
import {DATA_SOURCE_CHANNELS, DATA_SOURCE_DYNAMIC, DATA_SOURCE_USERS} from '@/constants/view';
import type {AppField, AppForm, AppFormValue} from '@/types/app';
import type {DialogElement, InteractiveDialog} from '@/types/integration';
import {isPresent, secureGetFromRecord} from '@/utils/type_tests';

import {isOffered} from './checks';
import type {FormValues} from './step';
import {chosenValues} from './values';

const {BOOL, CHANNEL, DATE, DATETIME, DYNAMIC_SELECT, RADIO, STATIC_SELECT, TEXT, USER} = AppFieldTypes;

/**
 * Read by `toFieldType` for elements of type `select`. A `data_source` that is not listed here,
 * and also a missing one, makes a static select.
 */
const SELECTS = new Map<string | undefined, string>([
  [DATA_SOURCE_USERS, USER],
  [DATA_SOURCE_CHANNELS, CHANNEL],
  [DATA_SOURCE_DYNAMIC, DYNAMIC_SELECT],
]);

/** Fields without a value of their own start with what was entered under their name earlier. */
export function toAppForm(dialog: InteractiveDialog, earlier: FormValues): AppForm {
  return {
    title: dialog.title,
    header: dialog.introduction_text,
    submit_label: dialog.submit_label,
    fields: dialog.elements?.map(toAppField).map((field) => {
      // `||` lets an empty default give way to the earlier value just as a missing one does.
      // Whichever value wins is kept only if `isOffered` accepts it for this field; otherwise the
      // field starts without a value.
      const value = field.value || secureGetFromRecord(earlier, field.name ?? '');
      return {...field, value: isOffered(field, value) ? value : undefined};
    }),
  };
}

/** The values with the names and types that the dialog's elements expect. */
export function toSubmission(values: FormValues, elements: DialogElement[] = []): Record<string, unknown> {
  // Going through the elements, not the values, drops whatever was entered under a name that no
  // element has.
  const entries = elements.map((element) => {
    const value = secureGetFromRecord(values, element.name ?? '');
    return [element.name, value === undefined ? value : toElementValue(element, value)];
  });
  // Only undefined is left out, so `false` and empty texts still reach the integration.
  return Object.fromEntries(entries.filter(([, value]) => value !== undefined));
}

/** The values of all steps as texts, because the elements of earlier steps, which know the types, are gone. */
export function toTexts(values: FormValues): Record<string, string> {
  // An empty text is present and stays as `''`, while a switch that is on becomes `'true'`.
  return Object.fromEntries(
    Object.entries(values)
      .filter(([, value]) => isPresent(value))
      .map(([name, value]) => [name, textOf(value)]),
  );
}

function toAppField(element: DialogElement): AppField {
  const {name, type, subtype, multiselect, options, default: value, optional, refresh} = element;
  const field: AppField = {
    name,
    type: toFieldType(element),
    subtype: type === 'textarea' ? type : subtype,
    is_required: !optional,
    label: element.display_name,
    description: element.help_text,
    hint: element.placeholder,
    min_length: element.min_length,
    max_length: element.max_length,
    min_date: element.min_date,
    max_date: element.max_date,
    time_interval: element.time_interval,
    datetime_config: element.datetime_config,
    options: options?.map((option) => ({label: option.text, value: option.value})),
    multiselect,
    refresh,
  };
  // The default of a multiple choice is one text with commas: `'a,b'` becomes the options for `a`
  // and `b`. This comes after `field` is built because `optionFor` searches the options in their
  // converted form, with `label` in place of `text`.
  return {...field, value: multiselect && value ? value.split(',').map((choice) => optionFor(choice, field)) : value};
}

function toFieldType({type = '', data_source}: DialogElement): string {
  if (type === 'select') {
    return SELECTS.get(data_source) ?? STATIC_SELECT;
  }
  // These types are passed on under their own name. All others become text fields, among them
  // `textarea`, which `toAppField` keeps as the subtype so that the field is still drawn with
  // several lines.
  return [BOOL, DATE, DATETIME, RADIO].find((same) => same === type) ?? TEXT;
}

function optionFor(value: string, {options}: AppField) {
  // A default that matches no option serves as its own label, so it isn't lost.
  return options?.find((option) => option.value === value) ?? {label: value, value};
}

function toElementValue({type, subtype}: DialogElement, value: AppFormValue): unknown {
  if (type === 'bool') {
    return value === true;
  }
  const text = textOf(value);
  if (subtype !== 'number' || (type !== 'text' && type !== 'textarea')) {
    return text;
  }
  // The empty text has to be tested first, since `Number('')` is 0. So `''` is left out of the
  // submission, `'12'` goes out as 12, and `'12a'` stays a text.
  return text === '' ? undefined : Number.isNaN(Number(text)) ? text : Number(text);
}

function textOf(value: AppFormValue): string {
  // Several choices end up in one text, in the order chosen: `a` and `b` give `'a,b'`.
  return chosenValues(value).join(',');
}
