import type {Theme} from '@/constants/themes';
import {DATA_SOURCE_CHANNELS, DATA_SOURCE_USERS, MAX_DRAWN_CHARACTERS, MAX_DRAWN_PARTS} from '@/constants/view';
import type {MessageAttachment, MessageAttachmentField, PostAction, PostActionOption} from '@/types/message_attachment';

import {isDeeperThan, safeArrayCast} from './json';
import {cutText} from './text';
import {ensureString, isPresent, isRecord, isString} from './type_tests';

type Source = Record<string, unknown>;

const MAX_VALUE_DEPTH = 32;

/**
 * Reads the attachments of a post before other code sees them, since integrations write anything there. What stands in
 * place of a text is written out, since people shall see all that was sent, and what cannot be used is left out.
 */
export function readAttachments(attachments: unknown): MessageAttachment[] {
  return safeArrayCast(attachments).filter(isRecord).map(readAttachment);
}

function readAttachment(source: Source): MessageAttachment {
  const attachment = {
    fallback: wordsIn(source.fallback),
    color: ensureString(source.color).trim(),
    pretext: wordsIn(source.pretext),
    author_name: wordsIn(source.author_name),
    author_link: ensureString(source.author_link).trim(),
    author_icon: ensureString(source.author_icon),
    title: wordsIn(source.title),
    title_link: ensureString(source.title_link).trim(),
    text: wordsIn(source.text),
    image_url: ensureString(source.image_url),
    thumb_url: ensureString(source.thumb_url),
    footer: wordsIn(source.footer),
    footer_icon: ensureString(source.footer_icon),
    fields: safeArrayCast(source.fields).filter(isRecord).map(readField).filter(isFilled),
    actions: safeArrayCast(source.actions).filter(isRecord).map(readAction).filter(isUsable),
  };
  return attachment.pretext || hasBox(attachment) ? attachment : {...attachment, pretext: attachment.fallback};
}

/** Whether the attachment has more than a text above its box. */
export function hasBox({author_name, author_icon, title, text, footer, ...rest}: MessageAttachment): boolean {
  const {image_url, thumb_url, fields, actions} = rest;
  const texts = [author_name, author_icon, title, text, footer, image_url, thumb_url];
  return texts.some(Boolean) || fields.length > 0 || actions.length > 0;
}

function readField({title, value, short}: Source): MessageAttachmentField {
  return {title: wordsIn(title), value: writtenOut(value), short: short === true};
}

function isFilled({title, value}: MessageAttachmentField): boolean {
  return Boolean(title || value);
}

function readAction(source: Source): PostAction {
  return {
    id: ensureString(source.id),
    name: wordsIn(source.name),
    type: ensureString(source.type),
    style: ensureString(source.style),
    tooltip: ensureString(source.tooltip),
    data_source: ensureString(source.data_source),
    default_option: ensureString(source.default_option),
    cookie: ensureString(source.cookie),
    disabled: source.disabled === true,
    options: filterOptions(safeArrayCast(source.options).filter(isRecord).map(readOption)) ?? [],
  };
}

function readOption({text, value}: Source): PostActionOption {
  return {text: wordsIn(text), value: ensureString(value)};
}

function isUsable({id, name, type, options, data_source}: PostAction): boolean {
  const offersAnything = type === 'select' ? options.length > 0 || isServerDataSource(data_source) : name;
  return Boolean(id && offersAnything);
}

/** Whether a menu offers users or channels instead of options of its own. */
export function isServerDataSource(source: string | undefined): boolean {
  return source === DATA_SOURCE_USERS || source === DATA_SOURCE_CHANNELS;
}

/** The value as words. Some integrations send `false` where there is no text: `title && text` gives that. */
function wordsIn(value: unknown): string {
  return writtenOut(value || undefined);
}

function writtenOut(value: unknown): string {
  if (isString(value)) {
    return value.trim() && value;
  }
  return isPresent(value) ? (isDeeperThan(MAX_VALUE_DEPTH, value) ? '…' : JSON.stringify(value)) : '';
}

/** What an integration has written into attachments, for places that show nothing but text. */
export function attachedText(attachments: unknown): string {
  const lines = readAttachments(attachments).flatMap(({pretext, title, text, fields, fallback}) => {
    const written = [pretext, title, text, ...fields.map(lineOf)].filter(Boolean);
    return written.length > 0 ? written : fallback;
  });
  // In one text, a second "[DEV-12]" would turn a title like "[DEV-12]: fixed" into its hidden definition.
  const text = lines.join('\n').replace(/^ {0,3}\[(?=[^\]\n]*\]:)/gm, '\\[');
  return cutText(text, MAX_DRAWN_CHARACTERS);
}

function lineOf({title, value}: MessageAttachmentField): string {
  return [title, value].filter(Boolean).join(': ');
}

/** Keeps only as many parts and characters as one post may draw, in the order of reading. */
export function cutAttachments(attachments: MessageAttachment[]): {drawn: MessageAttachment[]; isCut: boolean} {
  const room = roomInPost();
  const drawn = room.take(attachments, (attachment) => ({
    ...attachment,
    pretext: room.cut(attachment.pretext),
    author_name: room.cut(attachment.author_name),
    title: room.cut(attachment.title),
    text: room.cut(attachment.text),
    fields: room.take(attachment.fields, ({title, value, short}) => ({
      title: room.cut(title),
      value: room.cut(value),
      short,
    })),
    footer: room.cut(attachment.footer),
    actions: room.take(attachment.actions, (action) => ({...action, name: room.cut(action.name)})),
  }));
  return {drawn, isCut: room.isFull()};
}

/** Counts what an integration has put under one post. More than fits in here would hold up the app. */
export function roomInPost() {
  let parts = MAX_DRAWN_PARTS;
  let characters = MAX_DRAWN_CHARACTERS;
  const isFull = () => parts < 0 || characters < 0;
  return {
    isFull,
    take<Part extends object>(given: readonly Part[] = [], cutTexts: (part: Part) => Part): Part[] {
      return given.flatMap((part) => {
        parts -= 1;
        return isFull() ? [] : cutTexts(part);
      });
    },
    cut(text = ''): string {
      const kept = cutText(text, Math.max(0, characters));
      characters -= text.length;
      return kept;
    },
  };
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
