/*
 * Tests untyped data from apps against tables of field tests. There are two degrees of strictness:
 * `hasShape` refuses a record for one bad field, while `readRecord` drops just that field and
 * keeps the rest. The type guards build on the first and the tables use them for nested values, so
 * a bad value deep inside fails the outer field that holds it.
 */
import type {AppBinding, AppCall, AppCallResponse, AppField, AppForm, AppFormValue, AppSelectOption} from '@/types/app';
import {safeArrayCast} from '@/utils/json';
import {isArrayOf, isPresent, isRecord, isRecordOf, isString} from '@/utils/type_tests';

/** By field, the test that its value must pass. Any field may be missing. */
export type Shape = Record<string, (value: unknown) => boolean>;

export const isBoolean = (value: unknown) => typeof value === 'boolean';
const isNumber = (value: unknown) => typeof value === 'number';

const CALL: Shape = {path: isString, expand: (value) => isRecordOf(value, isString)};

const OPTION: Shape = {label: isString, value: isString, icon_data: isString};

/**
 * The tables can name guards that are declared further down, because function declarations are
 * hoisted.
 */
export const FIELD: Shape = {
  name: isString,
  type: isString,
  is_required: isBoolean,
  readonly: isBoolean,
  value: isAppFormValue,
  description: isString,
  label: isString,
  hint: isString,
  position: isNumber,
  modal_label: isString,
  refresh: isBoolean,
  // The list is one value to `readRecord`, which keeps it or drops it as a whole.
  options: (value) => isArrayOf(value, isAppSelectOption),
  multiselect: isBoolean,
  lookup: isAppCall,
  subtype: isString,
  min_length: isNumber,
  max_length: isNumber,
  min_date: isString,
  max_date: isString,
  time_interval: isNumber,
  // One bad setting costs the whole configuration: `{location_timezone: 5, time_interval: 30}`
  // fails, and the interval is lost too.
  datetime_config: (value) =>
    hasShape(value, {location_timezone: isString, time_interval: isNumber, allow_manual_time_entry: isBoolean}),
};

export const FORM: Shape = {
  title: isString,
  header: isString,
  footer: isString,
  icon: isString,
  submit_buttons: isString,
  submit_label: isString,
  fields: (value) => isArrayOf(value, isAppField),
  source: isAppCall,
  submit: isAppCall,
};

export const BINDING: Shape = {
  app_id: isString,
  label: isString,
  location: isString,
  icon: isString,
  hint: isString,
  description: isString,
  // Bindings nest, and the guard reads this table again for each level. That works because it runs
  // only after the table exists.
  bindings: (value) => isArrayOf(value, isAppBinding),
  form: isAppForm,
  submit: isAppCall,
};

/**
 * `data` and `form` need only be records here, so faults inside them do not remove them.
 * `readReply` then looks into `data` itself.
 */
const REPLY: Shape = {
  type: isString,
  text: isString,
  data: isRecord,
  form: isRecord,
  navigate_to_url: isString,
  app_metadata: (value) => hasShape(value, {bot_user_id: isString}),
};

export function isAppBinding(value: unknown): value is AppBinding {
  return hasShape(value, BINDING);
}

function isAppForm(value: unknown): value is AppForm {
  return hasShape(value, FORM);
}

function isAppField(value: unknown): value is AppField {
  return hasShape(value, FIELD);
}

export function isAppSelectOption(value: unknown): value is AppSelectOption {
  // As fields may be missing, `{}` passes as well. Callers must still expect an option without a
  // label or value.
  return hasShape(value, OPTION);
}

export function isAppCall(value: unknown): value is AppCall {
  return hasShape(value, CALL);
}

function isAppFormValue(value: unknown): value is AppFormValue {
  // A bare number fits none of these, so `readRecord` drops a field's `value` of 5.
  return (
    value === null ||
    isString(value) ||
    isBoolean(value) ||
    isAppSelectOption(value) ||
    isArrayOf(value, isAppSelectOption)
  );
}

/** The record without its malformed fields, so that one bad setting does not cost a whole field or command. */
export function readRecord<T>(given: unknown, shape: Shape): Partial<T> | undefined {
  // Anything but a record gives undefined. With `FIELD`, `{name: 'a', min_length: '5', extra: 1}`
  // becomes `{name: 'a', extra: 1}`.
  return isRecord(given) ? (Object.fromEntries(Object.entries(given).filter(isFitting)) as Partial<T>) : undefined;

  // Fields that are unknown here stay, because they are sent back to the server with the rest.
  function isFitting([name, value]: [string, unknown]) {
    // Without the test for an own entry, a field called `constructor` would find the inherited
    // function in the table and be tested with that.
    return isPresent(value) && (!Object.hasOwn(shape, name) || shape[name](value));
  }
}

/** An empty answer counts as an answer, too. */
export function readReply(given: unknown): AppCallResponse {
  // If the answer is no record, this is undefined, and the result still has `data` with an empty
  // list and no errors.
  const reply = readRecord<AppCallResponse>(given, REPLY);
  // Only these two parts of `data` are passed on. Bad items are left out one by one, but a single
  // error that is not a text discards all the errors.
  const {items, errors} = reply?.data ?? {};
  return {
    ...reply,
    data: {items: safeArrayCast(items).filter(isAppSelectOption), errors: isRecordOf(errors, isString) ? errors : {}},
  };
}

export function hasShape(value: unknown, shape: Shape): boolean {
  // Goes by the names in the shape, so unknown fields never make a record fail.
  return isRecord(value) && Object.keys(shape).every((name) => !isPresent(value[name]) || shape[name](value[name]));
}
