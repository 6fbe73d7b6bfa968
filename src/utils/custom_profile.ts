// A stored value is a text: what was typed, the id of the chosen option, or the JSON text of a list of such ids.
import type {CustomProfileFieldAttrs} from '@/types/custom_profile';

import {getCollator} from './collator';
import {safeParseJSON, safeParseJSONStringArray} from './json';
import {DEFAULT_LOCALE} from './locale';

const SELECT = 'select';
const MULTISELECT = 'multiselect';
const LAST = Number.MAX_SAFE_INTEGER;

/** A field with one user's value. The id is the field's. */
export type CustomAttribute = {id: string; name: string; type: string; value: string; sort_order?: number};

/** By field id. */
export type CustomAttributeMap = ReadonlyMap<string, CustomAttribute>;

/** A stored field or a server's. */
type Field = {id: string; name: string; type: string; attrs?: CustomProfileFieldAttrs | null};

/** From an option's id to its name. */
type Options = ReadonlyMap<string, string>;

/** For showing: options appear by their names. `useDisplayType` tells links and phone numbers from other texts. */
export function convertProfileAttributesToCustomAttributes(
  values: ReadonlyArray<{fieldId: string; value: string}>,
  fields: readonly Field[],
  compare?: (a: CustomAttribute, b: CustomAttribute) => number,
  {useDisplayType = false} = {},
): CustomAttribute[] {
  const attributes = values.map(({fieldId, value}) => {
    const field = fields.find(({id}) => id === fieldId) ?? {id: fieldId, name: fieldId, type: 'text'};
    const options = getFieldOptions(field);
    return {
      id: field.id,
      name: field.name,
      type: (useDisplayType ? getDisplayType(field) : field.type) || 'text',
      value: options.size > 0 ? convertOptionsToDisplayValue(value, field.type, options) : value,
      sort_order: field.attrs?.sort_order ?? LAST,
    };
  });
  return compare ? attributes.sort(compare) : attributes;
}

export function sortCustomProfileAttributes(a: CustomAttribute, b: CustomAttribute): number {
  return (a.sort_order ?? LAST) - (b.sort_order ?? LAST) || getCollator(DEFAULT_LOCALE).compare(a.name, b.name);
}

export function convertToAttributesMap(attributes: readonly CustomAttribute[]): CustomAttributeMap {
  return new Map(attributes.map((attribute) => [attribute.id, attribute]));
}

function getDisplayType({type, attrs}: Field): string {
  return (type === 'text' && attrs?.value_type) || type;
}

/** Whether the sign-on provider sets the field, and not the user. */
export function isCustomFieldSamlLinked(field?: Field): boolean {
  return Boolean(field?.attrs?.saml);
}

export function getFieldOptions(field: Field): Options {
  const named = optionsOf(field).filter(({id, name}) => id && name);
  return new Map(named.map(({id, name}) => [id, name]));
}

export function formatOptionsForSelector(field: Field): Array<{text: string; value: string}> {
  return optionsOf(field).map(({id, name}) => ({text: name, value: id}));
}

export function convertOptionsToDisplayValue(value: string, type: string, options?: Options): string {
  if (!options || !hasOptions(type)) {
    return value;
  }
  const names = getSelectedOptionIds(value, type).map((id) => options.get(id) ?? id);
  return names.filter((name) => name.trim()).join(', ');
}

/** Older values, and those that were typed, are lists of ids separated by commas. */
export function getSelectedOptionIds(value: string, type: string): string[] {
  if (!value || !hasOptions(type)) {
    return [];
  }
  if (type === SELECT) {
    return [value];
  }
  return Array.isArray(safeParseJSON(value)) ? safeParseJSONStringArray(value) : splitAtCommas(value);
}

export function convertValueForServer(value: string, type: string): string | string[] {
  if (type !== MULTISELECT) {
    return value;
  }
  const isJson = safeParseJSON(value) !== value;
  return isJson ? safeParseJSONStringArray(value) : splitAtCommas(value);
}

export function convertValueFromServer(value: string | number | string[] | null | undefined, type: string): string {
  if (!Array.isArray(value)) {
    return String(value ?? '');
  }
  return type === SELECT ? (value[0] ?? '') : JSON.stringify(value);
}

function hasOptions(type: string): boolean {
  return type === SELECT || type === MULTISELECT;
}

function optionsOf({type, attrs}: Field) {
  return hasOptions(type) && Array.isArray(attrs?.options) ? attrs.options : [];
}

function splitAtCommas(text: string): string[] {
  return text
    .split(',')
    .map((part) => part.trim())
    .filter(Boolean);
}
