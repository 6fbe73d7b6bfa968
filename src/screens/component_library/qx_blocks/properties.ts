import {
  ALIGNMENTS,
  BACKGROUNDS,
  BUTTON_STYLES,
  COLUMN_WIDTHS,
  FLOWS,
  GAPS,
  IMAGE_SIZES,
  IMAGE_STYLES,
  MAX_HEIGHTS,
  type QxBlock,
  type QxBlockType,
  TEXT_SIZES,
} from '@/components/qx_blocks/model';
import {translateQXBlock} from '@/components/qx_blocks/translation/native';
import {safeParseJSON} from '@/utils/json';
import {isString} from '@/utils/type_tests';

export type BlockPropertyField = {
  key: string;
  type: 'string' | 'boolean' | 'enum' | 'number' | 'json';
  options?: readonly string[];
  placeholder?: string;
};

const string = (key: string, placeholder?: string): BlockPropertyField => ({key, type: 'string', placeholder});
const boolean = (key: string): BlockPropertyField => ({key, type: 'boolean'});
const number = (key: string): BlockPropertyField => ({key, type: 'number'});
const json = (key: string): BlockPropertyField => ({key, type: 'json'});
const oneOf = (key: string, options: readonly string[]): BlockPropertyField => ({key, type: 'enum', options});

export const PROPERTY_FIELDS: Record<QxBlockType, BlockPropertyField[]> = {
  text: [string('text', 'Markdown text'), boolean('is_subtle'), oneOf('size', TEXT_SIZES)],
  divider: [],
  button: [
    string('text'),
    string('action_id'),
    oneOf('style', BUTTON_STYLES),
    string('tooltip'),
    boolean('disabled'),
    json('query'),
    string('cookie'),
  ],
  static_select: [
    string('action_id'),
    string('placeholder'),
    json('options'),
    string('initial_option'),
    boolean('disabled'),
    string('data_source'),
    json('query'),
    string('cookie'),
  ],
  image: [
    string('url'),
    string('alt_text'),
    string('title'),
    oneOf('size', IMAGE_SIZES),
    number('max_width'),
    number('max_height'),
    oneOf('image_style', IMAGE_STYLES),
    oneOf('horizontal_alignment', ALIGNMENTS),
  ],
  column: [oneOf('width', COLUMN_WIDTHS), oneOf('gap', GAPS)],
  column_set: [oneOf('gap', GAPS)],
  container: [
    boolean('border'),
    string('accent_color', 'Semantic or #hex'),
    oneOf('flow', FLOWS),
    oneOf('gap', GAPS),
    oneOf('background', BACKGROUNDS),
    oneOf('max_height', MAX_HEIGHTS),
  ],
  collapsible: [boolean('collapsed')],
};

export function formatPropertyValue(block: QxBlock, {key, type}: BlockPropertyField): string {
  const values: Record<string, unknown> = block;
  // A section is collapsed unless it says otherwise.
  const value = values[key] ?? (key === 'collapsed' || '');
  return isString(value) ? value : JSON.stringify(value, null, type === 'json' ? 2 : 0);
}

/** The block with a field as it was typed; a blank text removes the field. Nothing when the block would be invalid. */
export function setPropertyValue(block: QxBlock, {key, type}: BlockPropertyField, text: string): QxBlock | undefined {
  return translateQXBlock({...block, [key]: text.trim() ? readValue(type, text) : undefined});
}

function readValue(type: BlockPropertyField['type'], text: string): unknown {
  if (type === 'number') {
    return Number(text);
  }
  return type === 'json' || type === 'boolean' ? safeParseJSON(text) : text;
}
