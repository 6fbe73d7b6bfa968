import {isArrayOf, isRecord, isRecordOf, isString, secureGetFromRecord} from '@/utils/type_tests';

import {
  ALIGNMENTS,
  BACKGROUNDS,
  COLUMN_WIDTHS,
  FLOWS,
  GAPS,
  IMAGE_SIZES,
  IMAGE_STYLES,
  isColumn,
  MAX_HEIGHTS,
  parseQxButtonStyle,
  type QxBlock,
  type QxBlockType,
  type QxOption,
  TEXT_SIZES,
} from '../model';
import {deeper, translateEach} from './parts';

const INVALID = Symbol('invalid');

/** Reads one field. It returns `undefined` for a value that can be left out, and `INVALID` to drop the whole block. */
type Reader<T> = (value: unknown, level: number) => T | typeof INVALID;
type Readers<Block> = {[Key in Exclude<keyof Block, 'type'>]: Reader<Block[Key]>};

const text: Reader<string> = (value) => (isString(value) ? value : INVALID);
const filledText: Reader<string> = (value) => (isString(value) && value.trim() ? value : INVALID);
const boolean: Reader<boolean> = (value) => (typeof value === 'boolean' ? value : INVALID);
const number: Reader<number> = (value) => (typeof value === 'number' && Number.isFinite(value) ? value : INVALID);

const flag = optional((value, level) => boolean(value, level) || undefined);
const query = optional((value) => (isRecordOf(value, isString) ? {...value} : INVALID));
const control = {action_id: filledText, disabled: flag, query, cookie: optional(text)};

const FIELDS: {[Type in QxBlockType]: Readers<Extract<QxBlock, {type: Type}>>} = {
  text: {text, is_subtle: flag, size: oneOf(TEXT_SIZES)},
  divider: {},
  button: {text: filledText, ...control, style: optional(buttonStyle), tooltip: optional(text)},
  static_select: {
    ...control,
    placeholder: filledText,
    options: optional(options),
    initial_option: optional(text),
    data_source: optional(text),
  },
  image: {
    url: text,
    alt_text: text,
    title: optional(text),
    size: oneOf(IMAGE_SIZES),
    max_width: optional(number),
    max_height: optional(number),
    image_style: oneOf(IMAGE_STYLES),
    horizontal_alignment: oneOf(ALIGNMENTS),
    is_ornament: flag,
  },
  column: {items: children, width: oneOf(COLUMN_WIDTHS), gap: oneOf(GAPS)},
  column_set: {columns, gap: oneOf(GAPS)},
  container: {
    content: children,
    border: flag,
    accent_color: optional(text),
    flow: oneOf(FLOWS),
    gap: oneOf(GAPS),
    background: oneOf(BACKGROUNDS),
    max_height: oneOf(MAX_HEIGHTS),
  },
  collapsible: {header: children, content: children, collapsed: optional(boolean)},
};

/** The valid blocks of a list in our own format, each with only the fields of its type. */
export function translateQXBlocks(list: unknown, level = 1): QxBlock[] {
  return translateEach(list, (source) => translateQXBlock(source, level));
}

export function translateQXBlock(source: unknown, level = 1): QxBlock | undefined {
  if (!isRecord(source) || !isString(source.type)) {
    return undefined;
  }
  const readers = secureGetFromRecord<Record<string, Reader<unknown>>>(FIELDS, source.type);
  const fields = Object.entries(readers ?? {}).map(([key, read]) => [key, read(source[key], level)]);
  if (!readers || fields.some(([, value]) => value === INVALID)) {
    return undefined;
  }
  // The type of `FIELDS` guarantees that each field is valid.
  return Object.fromEntries([['type', source.type], ...fields.filter(([, value]) => value !== undefined)]);
}

function optional<T>(read: Reader<T>): Reader<T | undefined> {
  return (value, level) => (value === undefined ? undefined : read(value, level));
}

function oneOf<Name extends string>(names: readonly Name[]): Reader<Name | undefined> {
  return optional((value) => names.find((name) => name === value) ?? INVALID);
}

/** A button with an unknown style is still shown, but without its colour. */
function buttonStyle(value: unknown) {
  if (!isString(value)) {
    return INVALID;
  }
  return value === 'default' ? undefined : parseQxButtonStyle(value);
}

function options(list: unknown) {
  return isArrayOf(list, isOption) ? list.map((option) => ({text: option.text, value: option.value})) : INVALID;
}

function isOption(value: unknown): value is QxOption {
  return isRecord(value) && isString(value.text) && isString(value.value);
}

function children(list: unknown, level: number) {
  const blocks = translateQXBlocks(list, deeper(level));
  return blocks.length > 0 ? blocks : INVALID;
}

/** Unlike other lists, a list of columns is dropped as a whole if one member is invalid. */
function columns(list: unknown, level: number) {
  const blocks = Array.isArray(list) ? list.map((source) => translateQXBlock(source, deeper(level))) : [];
  return blocks.length > 0 && blocks.every(isColumn) ? blocks : INVALID;
}
