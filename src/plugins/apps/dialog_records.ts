// Reads what integrations send for their dialogs. Malformed parts are left out.
import type {AppSelectOption} from '@/types/app';
import type {DialogElement, InteractiveDialog} from '@/types/integration';
import {safeArrayCast} from '@/utils/json';
import {filterOptions} from '@/utils/message_attachment';
import {isRecord, isString} from '@/utils/type_tests';

import {firstOfEach} from './cleaning';
import {FIELD, hasShape, isBoolean, readRecord, type Shape} from './records';

/**
 * `elements` is not listed, because `readDialog` reads that list one element at a time.
 */
const DIALOG: Shape = {
  callback_id: isString,
  title: isString,
  introduction_text: isString,
  submit_label: isString,
  notify_on_cancel: isBoolean,
  state: isString,
};

/**
 * For `options` this only asks for a list. The entries are checked in `readOptions`.
 */
const ELEMENT: Shape = {
  ...FIELD,
  display_name: isString,
  help_text: isString,
  placeholder: isString,
  default: isString,
  optional: isBoolean,
  options: Array.isArray,
  data_source: isString,
  data_source_url: isString,
};

export function readDialog(given: unknown): InteractiveDialog | undefined {
  const dialog = readRecord<InteractiveDialog>(given, DIALOG);
  // An element that cannot be read gives undefined, which becomes an empty list and vanishes in
  // the flattening. One bad element therefore does not cost the whole dialog.
  const elements = safeArrayCast(dialog?.elements).flatMap((element) => readElement(element) ?? []);
  // Names have to be unique because the errors in a reply are keyed by them. Without a readable
  // dialog the result is undefined.
  return dialog && {...dialog, elements: firstOfEach(elements, ({name}) => [name])};
}

/** `errors` are keyed by the name of the element. `form` is the next step of the dialog. */
export function readDialogReply(given: unknown) {
  // A reply that is no record is read like an empty one: `error` is an empty string, and `errors`
  // and `form` are undefined.
  const {error, errors, form} = isRecord(given) ? given : {};
  return {
    error: isString(error) ? error : '',
    errors: isRecord(errors) ? readTexts(errors) : undefined,
    form: readDialog(form),
  };
}

export function readLookupReply(given: unknown): AppSelectOption[] {
  // Integrations call the shown part `text`, while app options call it `label`: `{text: 'Calls',
  // value: 'calls'}` becomes `{label: 'Calls', value: 'calls'}`.
  return readOptions(isRecord(given) ? given.items : []).map(({text, value}) => ({label: text, value}));
}

function readElement(given: unknown): DialogElement | undefined {
  const element = readRecord<DialogElement>(given, ELEMENT);
  // An element without a name is dropped. Absent options stay undefined instead of turning into an
  // empty list.
  return element?.name ? {...element, options: element.options && readOptions(element.options)} : undefined;
}

function readOptions(given: unknown) {
  const options = safeArrayCast(given).filter((option) => hasShape(option, {text: isString, value: isString}));
  return filterOptions(options as {text?: string; value?: string}[]) ?? [];
}

function readTexts(given: Record<string, unknown>): Record<string, string> {
  // Entries that are not strings are dropped, so `{a: 'Too long', b: 3}` leaves `{a: 'Too long'}`.
  return Object.fromEntries(Object.entries(given).filter((entry): entry is [string, string] => isString(entry[1])));
}
