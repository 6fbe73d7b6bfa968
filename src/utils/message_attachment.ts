import type {Theme} from '@/constants/themes';
import {MAX_DRAWN_CHARACTERS, MAX_DRAWN_PARTS} from '@/constants/view';
import type {MessageAttachment, MessageAttachmentField, PostAction, PostActionOption} from '@/types/message_attachment';

import {safeArrayCast} from './json';
import {cutText} from './text';
import {ensureString, isArrayOf, isPresent, isRecord, isString} from './type_tests';

// prettier-ignore
const ATTACHMENT_TEXTS = [
  'fallback', 'color', 'pretext', 'author_name', 'author_link', 'author_icon', 'title',
  'title_link', 'text', 'image_url', 'thumb_url', 'footer', 'footer_icon',
];
const ACTION_TEXTS = ['id', 'name', 'type', 'style', 'data_source', 'default_option', 'cookie'];
const MAX_VALUE_DEPTH = 32;

export function isMessageAttachmentArray(value: unknown): value is MessageAttachment[] {
  return isArrayOf(value, isMessageAttachment);
}

/** What an integration has written into attachments, for places that show nothing but text. */
export function attachedText(attachments: unknown): string {
  const lines = safeArrayCast(attachments)
    .filter(isRecord)
    .flatMap(({pretext, title, text, fallback, fields}) => {
      const texts = [pretext, title, text].map(ensureString).filter(Boolean);
      return texts.length > 0 ? texts : ensureString(fallback) || safeArrayCast(fields).filter(isRecord).map(fieldText);
    });
  return cutText(lines.join('\n'), MAX_DRAWN_CHARACTERS);
}

function fieldText({title, value}: Record<string, unknown>): string {
  return [ensureString(title), fieldValueText(value)].filter(Boolean).join(': ');
}

/** Keeps only as many parts and characters as one post may draw, in the order of reading. */
export function cutAttachments(attachments: MessageAttachment[]): {drawn: MessageAttachment[]; isCut: boolean} {
  let room = MAX_DRAWN_PARTS;
  let characters = MAX_DRAWN_CHARACTERS;
  function take<Part>(parts: Part[]): Part[] {
    const taken = parts.slice(0, Math.max(0, room));
    room -= parts.length;
    return taken;
  }
  function cut(text = ''): string {
    const kept = cutText(text, Math.max(0, characters));
    characters -= text.length;
    return kept;
  }
  const drawn = attachments.flatMap((attachment) =>
    take([attachment]).map((kept) => ({
      ...kept,
      pretext: cut(kept.pretext),
      author_name: cut(kept.author_name),
      title: cut(kept.title),
      text: cut(kept.text),
      fields: take(kept.fields ?? []).map((field) => ({
        ...field,
        title: cut(field.title),
        value: cut(fieldValueText(field.value || '')),
      })),
      footer: cut(kept.footer),
      actions: take(kept.actions ?? []).map((action) => ({...action, name: cut(action.name)})),
    })),
  );
  return {drawn, isCut: room < 0 || characters < 0};
}

function isPostActionOption(value: unknown): value is PostActionOption {
  return hasOptionalTexts(value, ['text', 'value']);
}

/** The options that a menu can show. Text and value stand in for each other. */
export function filterOptions(options?: readonly PostActionOption[]): Required<PostActionOption>[] | undefined {
  return options?.flatMap(({text, value}) => {
    const either = text || value;
    return either ? [{text: either, value: value || either}] : [];
  });
}

/** The colours that an attachment or its button can ask for by name. */
export function getStatusColors(theme: Theme): Record<string, string> {
  return {
    good: '#00c100',
    warning: '#dede01',
    danger: theme.errorTextColor,
    default: theme.centerChannelColor,
    primary: theme.buttonBg,
    success: theme.onlineIndicator,
  };
}

/** Short fields pair up; every other one has a row of its own. */
export function groupFieldsIntoRows<Field extends {short?: boolean}>(fields: Field[]): Field[][] {
  const rows: Field[][] = [];
  for (const field of fields) {
    const row = rows.at(-1);
    if (field.short && row?.length === 1 && row[0].short) {
      row.push(field);
    } else {
      rows.push([field]);
    }
  }
  return rows;
}

export function fieldValueText(value: unknown): string {
  return isString(value) ? value : isPresent(value) ? JSON.stringify(value) : '';
}

function isMessageAttachment(value: unknown): value is MessageAttachment {
  return (
    hasOptionalTexts(value, ATTACHMENT_TEXTS) &&
    isOptionalListOf(value.fields ?? undefined, isAttachmentField) &&
    isOptionalListOf(value.actions, isPostAction)
  );
}

function isAttachmentField(field: unknown): field is MessageAttachmentField {
  return hasOptionalTexts(field, ['title']) && isOptionalFlag(field.short) && canBecomeText(field.value);
}

function isPostAction(value: unknown): value is PostAction {
  return (
    hasOptionalTexts(value, ACTION_TEXTS) &&
    isOptionalFlag(value.disabled) &&
    isOptionalListOf(value.options, isPostActionOption)
  );
}

/** `String` throws for a record like `{toString: 1}`, also inside a list, and for thousands of nested lists. */
function canBecomeText(value: unknown, depth = 0): boolean {
  if (Array.isArray(value)) {
    return depth < MAX_VALUE_DEPTH && value.every((entry) => canBecomeText(entry, depth + 1));
  }
  return !isRecord(value) || typeof value.toString === 'function';
}

function hasOptionalTexts(value: unknown, keys: string[]): value is Record<string, unknown> {
  return isRecord(value) && keys.every((key) => value[key] === undefined || isString(value[key]));
}

function isOptionalFlag(value: unknown): boolean {
  return value === undefined || typeof value === 'boolean';
}

function isOptionalListOf<T>(value: unknown, test: (entry: unknown) => entry is T): boolean {
  return value === undefined || isArrayOf(value, test);
}
