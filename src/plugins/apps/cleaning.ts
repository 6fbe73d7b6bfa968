// What apps describe comes from outside. Entries that could not be shown or run are removed here, before other code
// sees them.
import {AppBindingLocations, AppFieldTypes} from '@/constants/app';
import type {AppBinding, AppField, AppForm, AppSelectOption} from '@/types/app';
import {generateId} from '@/utils/ids';
import {isDeeperThan, safeArrayCast} from '@/utils/json';
import {roomInPost} from '@/utils/message_attachment';
import {isArrayOf, isPresent, isRecord} from '@/utils/type_tests';

import {BINDING, FIELD, FORM, isAppBinding, isAppCall, isAppSelectOption, readRecord} from './records';

const {POST_MENU_ITEM, CHANNEL_HEADER_ICON, COMMAND, IN_POST} = AppBindingLocations;

/** Places at which two entries cannot have the same label. */
const PLACES_OF_UNIQUE_LABELS: string[] = [COMMAND, IN_POST];

const BLANK = /[ \t]/;
const MAX_DEPTH = 30;

/** The usable entries for the post menu, the channel header and commands. Throws when `bindings` is not a list. */
export function validateBindings(bindings: unknown): AppBinding[] {
  if (!Array.isArray(bindings)) {
    throw new TypeError('The bindings of the apps are no list');
  }
  const entries = bindings.map(readBinding).filter(isPresent);
  return [POST_MENU_ITEM, CHANNEL_HEADER_ICON, COMMAND]
    .flatMap((place) => entries.filter(({location}) => location === place).map((entry) => cleanBinding(entry, place)))
    .filter(hasBindings);
}

/** The boxes that an app adds to a post. Their number is limited, because anybody can have written the post. */
export function readEmbeddedBindings(given: unknown): AppBinding[] {
  if (isDeeperThan(MAX_DEPTH, given) || !isArrayOf(given, isAppBinding)) {
    return [];
  }
  const room = roomInPost();
  return validateBindings(given).flatMap((entry) => {
    const box = cleanBinding(entry, IN_POST);
    const texts = {label: room.cut(box.label), description: room.cut(box.description)};
    const bindings = room.take(box.bindings, (each) => ({...each, label: room.cut(each.label)}));
    return bindings.length > 0 ? {...box, ...texts, bindings} : [];
  });
}

/** Menus within menus are not drawn, so all entries that can be run come in one flat list. */
export function runnableEntries(bindings: AppBinding[] = []): AppBinding[] {
  return bindings.flatMap((entry) => (hasBindings(entry) ? runnableEntries(entry.bindings) : entry));
}

/** The binding with only the usable entries beneath it. Their locations begin with its own. */
function cleanBinding(binding: AppBinding, place: string): AppBinding {
  const usable = safeArrayCast(binding.bindings)
    .map((entry) => cleanSubBinding(entry, binding, place))
    .filter(isPresent);
  return {
    ...binding,
    bindings: PLACES_OF_UNIQUE_LABELS.includes(place) ? firstOfEach(usable, ({label}) => [label]) : usable,
  };
}

/** The form with only its usable fields. Undefined when `given` is not a form. */
export function cleanForm(given: unknown): AppForm | undefined {
  const form = readRecord<AppForm>(given, {...FORM, fields: Array.isArray});
  const fields = safeArrayCast(form?.fields).map(cleanField).filter(isPresent);
  return form && {...form, fields: firstOfEach(fields, (field) => [`flag ${flagOf(field)}`, `name ${field.name}`])};
}

/** An option without a value could not be told from "nothing chosen". */
export function filterEmptyOptions({value}: AppSelectOption): boolean {
  return Boolean(value?.replaceAll(/[ \t]/g, ''));
}

function cleanSubBinding(given: unknown, parent: AppBinding, place: string): AppBinding | undefined {
  const own = readBinding(given);
  const binding = {
    ...own,
    app_id: own?.app_id || parent.app_id,
    label: own?.label || parent.label || own?.location || '',
    location: `${parent.location ?? ''}/${own?.location || generateId()}`,
  };
  const {app_id, label, form, submit} = binding;
  if (!app_id || !label.trim() || (place === COMMAND && BLANK.test(label))) {
    return undefined;
  }
  if ([hasBindings(binding), form, submit].filter(Boolean).length !== 1) {
    return undefined;
  }
  if (submit) {
    return binding;
  }
  if (form) {
    return form.submit || form.source ? {...binding, form: cleanForm(form)} : undefined;
  }
  const cleaned = cleanBinding(binding, place);
  return hasBindings(cleaned) ? cleaned : undefined;
}

/** `bindings` only has to be a list here. Its entries are checked one by one, so that a bad one costs no others. */
function readBinding(given: unknown): AppBinding | undefined {
  return readRecord<AppBinding>(given, {...BINDING, bindings: Array.isArray, form: isRecord});
}

function cleanField(given: unknown): AppField | undefined {
  const field = readRecord<AppField>(given, {...FIELD, options: Array.isArray});
  if (!field?.name || BLANK.test(field.name) || BLANK.test(flagOf(field))) {
    return undefined;
  }
  const options = field.options && cleanOptions(field.options);
  const isWithoutChoice =
    (field.type === AppFieldTypes.STATIC_SELECT && !options?.length) ||
    (field.type === AppFieldTypes.DYNAMIC_SELECT && !isAppCall(field.lookup));
  return isWithoutChoice ? undefined : {...field, options};
}

function cleanOptions(given: unknown[]): AppSelectOption[] {
  const options = given
    .filter(isAppSelectOption)
    .map((option) => ({...option, label: option.label || option.value, value: option.value || option.label}))
    .filter(({label}) => label);
  return firstOfEach(options, ({label, value}) => [`label ${label}`, `value ${value}`]);
}

function flagOf({label, name}: AppField): string {
  return label || name || '';
}

function hasBindings({bindings}: AppBinding): boolean {
  return Boolean(bindings?.length);
}

/** Leaves out each entry that shares a key with an earlier one. */
export function firstOfEach<T>(entries: T[], keysOf: (entry: T) => (string | undefined)[]): T[] {
  const taken = new Set<string | undefined>();
  return entries.filter((entry) => {
    const keys = keysOf(entry);
    const isNew = keys.every((key) => !taken.has(key));
    if (isNew) {
      keys.forEach((key) => taken.add(key));
    }
    return isNew;
  });
}
