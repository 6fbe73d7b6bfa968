import {defineMessages, type IntlShape} from 'react-intl';

import {fieldValueText, groupFieldsIntoRows} from '@/utils/message_attachment';
import {ensureString, isPresent} from '@/utils/type_tests';
import {isUrlSafe} from '@/utils/url/open';

import {isServerDataSource, parseQxButtonStyle, type QxBlock, type QxImage, type QxOption} from '../model';
import {column, columnSet, container, type Source, textBlock, translateEach} from './parts';

const messages = defineMessages({
  footerIcon: {id: 'attachment.footerIconAltText', defaultMessage: 'Attachment footer icon'},
  image: {id: 'attachment.imageAltText', defaultMessage: 'Attachment image'},
});

/** Keeps a column that would otherwise be dropped because it is empty. */
const ZERO_WIDTH_SPACE = '\u200b';

export function translateAttachments(attachments: unknown[], intl: IntlShape): QxBlock[] {
  return translateEach(attachments, (attachment) => {
    const content = [
      buildAttachmentAuthorBlocks(attachment),
      textBlock(bold(linked(attachment.title, attachment.title_link))),
      ...besideThumbnail(body(attachment, intl), attachment, intl),
      container(translateEach(attachment.actions, action), {flow: 'horizontal', gap: 'medium'}),
    ];
    const box = container(content, {border: true, accent_color: ensureString(attachment.color).trim() || undefined});
    const pretext = textBlock(ensureString(attachment.pretext));
    return pretext || box ? [pretext, box].filter(isPresent) : textBlock(ensureString(attachment.fallback));
  });
}

function buildAttachmentAuthorBlocks({author_icon, author_name, author_link}: Source) {
  return inLine(icon(author_icon, 'Attachment author icon', 20), textBlock(linked(author_name, author_link)));
}

function body(attachment: Source, intl: IntlShape): QxBlock[] {
  return [
    textBlock(ensureString(attachment.text)),
    image(attachment.image_url, intl.formatMessage(messages.image), {size: 'medium'}),
    fieldTable(attachment.fields),
    footer(attachment, intl),
  ].filter(isPresent);
}

function besideThumbnail(blocks: QxBlock[], {thumb_url}: Source, intl: IntlShape): QxBlock[] {
  const thumbnail = image(thumb_url, intl.formatMessage(messages.image), {size: 'small'});
  if (!thumbnail) {
    return blocks;
  }
  const beside = blocks.length > 0 ? blocks : [textBlock(ZERO_WIDTH_SPACE)];
  return [columnSet([column('stretch', beside), column('auto', [thumbnail])])];
}

function fieldTable(sources: unknown) {
  const fields = translateEach(sources, (field) => {
    const title = ensureString(field.title);
    const value = textBlock(fieldValueText(field.value));
    return (
      value && {short: field.short === true, blocks: [title.trim() ? textBlock(bold(`${title}:`)) : undefined, value]}
    );
  });
  const rows = groupFieldsIntoRows(fields).map((row) =>
    row.length === 1
      ? container(row[0].blocks, {flow: 'vertical', gap: 'none'})
      : columnSet(row.map(({blocks}) => column('stretch', blocks, {gap: 'none'}))),
  );
  return container(rows, {flow: 'vertical', gap: 'medium'});
}

function footer(attachment: Source, intl: IntlShape) {
  const text = ensureString(attachment.footer);
  if (!text.trim()) {
    return undefined;
  }
  const footerIcon = icon(attachment.footer_icon, intl.formatMessage(messages.footerIcon), 16);
  return inLine(footerIcon, textBlock(text, {is_subtle: true, size: 'small'}));
}

function action(source: Source): QxBlock | undefined {
  const name = ensureString(source.name);
  const control = {
    action_id: ensureString(source.id),
    disabled: source.disabled === true,
    cookie: ensureString(source.cookie),
  };
  if (!control.action_id) {
    return undefined;
  }
  if (source.type !== 'select') {
    const looks = {style: parseQxButtonStyle(ensureString(source.style)), tooltip: ensureString(source.tooltip)};
    return name ? {type: 'button', text: name, ...control, ...looks} : undefined;
  }
  const data_source = ensureString(source.data_source);
  const options = isServerDataSource(data_source) ? undefined : translateEach(source.options, option);
  const initial_option = ensureString(source.default_option);
  return options?.length === 0
    ? undefined
    : {type: 'static_select', ...control, placeholder: name, options, initial_option, data_source};
}

function option(source: Source): QxOption | undefined {
  const [text, value] = [source.text, source.value].map(ensureString);
  return text && value ? {text, value} : undefined;
}

function inLine(first?: QxBlock, second?: QxBlock) {
  return first && second ? container([first, second], {flow: 'horizontal', gap: 'small'}) : (first ?? second);
}

function icon(address: unknown, label: string, side: number) {
  return image(address, label, {size: 'auto', max_width: side, max_height: side});
}

function image(address: unknown, label: string, fields: Partial<QxImage>): QxImage | undefined {
  const url = ensureString(address);
  return url ? {type: 'image', url, alt_text: label, ...fields} : undefined;
}

/** Brackets in the label, unless they are in code, and blanks and brackets in the address would end the link too early. */
function linked(label: unknown, address: unknown): string {
  const [text, link] = [label, address].map((value) => ensureString(value).trim());
  if (!text || !link || !isUrlSafe(link)) {
    return text;
  }
  const encoded = link.replace(/[ ()<>]/g, (character) => `%${character.charCodeAt(0).toString(16)}`);
  const escaped = text.replace(/`[^`]+`|\\?([[\]])/g, (found, bracket?: string) => (bracket ? `\\${bracket}` : found));
  return `[${escaped}](${encoded})`;
}

/** Markdown takes asterisks beside a blank literally. */
function bold(text: string): string {
  return text.trim() && `**${text.trim()}**`;
}
