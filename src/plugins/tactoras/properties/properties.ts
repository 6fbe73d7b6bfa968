import {combineLatest, map, type Observable} from 'rxjs';

import {TACTORA_TABLES} from '@/constants/database';
import type {TactoraRunPropertyFieldModel} from '@/database/models/tactora_run_property_field';
import type {Database} from '@/database/records/database';
import type {SelectorOption} from '@/managers/navigation/callbacks';
import {
  convertOptionsToDisplayValue,
  formatOptionsForSelector,
  getFieldOptions,
  getSelectedOptionIds,
} from '@/utils/custom_profile';
import {safeParseJSON} from '@/utils/json';
import {isRecord, isString} from '@/utils/type_tests';

const {TACTORA_RUN_ATTRIBUTE, TACTORA_RUN_ATTRIBUTE_VALUE} = TACTORA_TABLES;

/** The position of fields to which the server gives none. */
const LAST = 999;

/** A field that the people of a run fill in besides its tasks. */
export type RunProperty = {
  id: string;
  name: string;
  /** "text", "select" or "multiselect". */
  type: string;
  /** The stored value: a text, the id of an option, or a list of such ids as JSON text. */
  value: string;
  /** The text that the user reads. It has the names of options instead of their ids. */
  text: string;
  selectedIds: string[];
  options: SelectorOption[];
};

/** In the order that the server gives them. */
export function observeRunProperties(database: Database, runId: string): Observable<RunProperty[]> {
  return combineLatest([
    database
      .table(TACTORA_RUN_ATTRIBUTE)
      .where({targetId: runId, targetType: 'run', deleteAt: 0})
      .observe(['updateAt', 'name', 'attrs']),
    database.table(TACTORA_RUN_ATTRIBUTE_VALUE).where({runId}).observe(['value', 'updateAt']),
  ]).pipe(
    map(([fields, values]) => {
      const byField = new Map(values.map(({attributeId, value}) => [attributeId, value]));
      return fields
        .map((field) => ({field, attrs: readAttrs(field)}))
        .sort((a, b) => a.attrs.sort_order - b.attrs.sort_order)
        .map(({field: {id, name, type}, attrs}) => describe({id, name, type, attrs}, byField.get(id) ?? ''));
    }),
  );
}

function describe(field: Parameters<typeof getFieldOptions>[0], value: string): RunProperty {
  const {id, name, type} = field;
  return {
    id,
    name,
    type,
    value,
    text: convertOptionsToDisplayValue(value, type, getFieldOptions(field)),
    selectedIds: getSelectedOptionIds(value, type),
    options: formatOptionsForSelector(field),
  };
}

function readAttrs({attrs}: TactoraRunPropertyFieldModel) {
  const parsed = safeParseJSON(attrs ?? '');
  const {sort_order: place, options} = isRecord(parsed) ? parsed : {};
  return {
    sort_order: typeof place === 'number' ? place : LAST,
    options: Array.isArray(options) ? options.filter(isOption) : [],
  };
}

function isOption(value: unknown): value is {id: string; name: string} {
  return isRecord(value) && isString(value.id) && isString(value.name);
}
