/*
 * Finds what is wrong with the values of a form and words it for the user. Each field is looked up
 * by its name and checked by its type, and text is checked further by its subtype. A field yields
 * one message at most, the first that applies, and a form without mistakes gives an empty object.
 */
import {defineMessages, type IntlShape} from 'react-intl';

import {AppFieldTypes} from '@/constants/app';
import type {AppField, AppFormValue} from '@/types/app';
import {getDateValue} from '@/utils/relative_date';
import {secureGetFromRecord} from '@/utils/type_tests';

import type {FormValues} from './step';
import {chosenValues} from './values';

const {BOOL, DATE, DATETIME, MARKDOWN, RADIO, STATIC_SELECT, TEXT} = AppFieldTypes;
/**
 * Typed as plain strings so that `includes` accepts whatever type a field carries, even an unknown
 * one.
 */
const FIELD_TYPES: string[] = Object.values(AppFieldTypes);

const messages = defineMessages({
  email: {id: 'interactive_dialog.error.bad_email', defaultMessage: 'Must be a valid email address.'},
  number: {id: 'interactive_dialog.error.bad_number', defaultMessage: 'Must be a number.'},
  option: {id: 'interactive_dialog.error.invalid_option', defaultMessage: 'Must be a valid option'},
  required: {id: 'interactive_dialog.error.required', defaultMessage: 'This field is required.'},
  url: {id: 'interactive_dialog.error.bad_url', defaultMessage: 'URL must include http:// or https://.'},
});

/** The errors in the values, by the names of their fields. */
export function findMistakes(fields: AppField[], values: FormValues, intl: IntlShape): Record<string, string> {
  return Object.fromEntries(
    fields.flatMap((field) => {
      const mistake = findMistake(field, secureGetFromRecord(values, field.name ?? ''), intl);
      // A field without a mistake adds no entry, so the keys of the result are exactly the fields
      // to be corrected.
      return mistake ? [[field.name, mistake]] : [];
    }),
  );
}

/** Whether each chosen value is among the options. Users, channels and looked-up options cannot be checked here. */
export function isOffered({type, options}: AppField, value: AppFormValue | undefined): boolean {
  // An empty choice passes, as `every` is true for an empty list. Whether a value is required is
  // decided in `findMistake`.
  return (
    !options ||
    (type !== STATIC_SELECT && type !== RADIO) ||
    chosenValues(value).every((choice) => options.some((option) => option.value === choice))
  );
}

function findMistake(field: AppField, value: AppFormValue | undefined, intl: IntlShape): string | undefined {
  const {type = '', is_required} = field;
  // The user could not correct a field that takes no input.
  if (type === MARKDOWN || !FIELD_TYPES.includes(type)) {
    return undefined;
  }
  const choices = chosenValues(value);
  // A checkbox counts as filled in only when it is true, so a required one left at false is
  // reported. Empty optional fields end here, before any further check: with a minimum length of
  // 5, an empty text passes but `abc` does not.
  if (type === BOOL ? value !== true : choices.length === 0) {
    return is_required ? intl.formatMessage(messages.required) : undefined;
  }
  if (type === TEXT) {
    return findMistakeInText(field, choices.join(','), intl);
  }
  // Dates only have to be readable. The types left over go through `isOffered`, which accepts
  // those it has no means to check.
  const isValid = type === DATE || type === DATETIME ? getDateValue(choices.join('')) : isOffered(field, value);
  return isValid ? undefined : intl.formatMessage(messages.option);
}

function findMistakeInText({subtype, min_length: minLength = 0}: AppField, text: string, intl: IntlShape) {
  // The length is counted in UTF-16 units, so one emoji can count as two or more.
  if (text.length < minLength) {
    return intl.formatMessage(
      {id: 'interactive_dialog.error.too_short', defaultMessage: 'Minimum input length is {minLength}.'},
      {minLength},
    );
  }
  switch (subtype) {
    case 'email':
      return text.includes('@') ? undefined : intl.formatMessage(messages.email);
    case 'number':
      // Accepts whatever `Number` can convert, so `-2.5` and `1e3` pass while `12a` does not.
      return Number.isNaN(Number(text)) ? intl.formatMessage(messages.number) : undefined;
    case 'url':
      return /^https?:\/\//.test(text) ? undefined : intl.formatMessage(messages.url);
    default:
      return undefined;
  }
}
