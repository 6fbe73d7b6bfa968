import {defineMessages, type IntlShape} from 'react-intl';

import type {MessageAttachment, MessageAttachmentField, PostAction} from '@/types/message_attachment';
import {groupFieldsIntoRows, isServerDataSource, readAttachments} from '@/utils/message_attachment';
import {isPresent} from '@/utils/type_tests';
import {isUrlSafe} from '@/utils/url/open';

import {parseQxButtonStyle, type QxBlock, type QxImage} from '../model';
import {column, columnSet, container, textBlock} from './parts';

const messages = defineMessages({
  footerIcon: {id: 'attachment.footerIconAltText', defaultMessage: 'Attachment footer icon'},
  image: {id: 'attachment.imageAltText', defaultMessage: 'Attachment image'},
});

/** Keeps a column that would otherwise be dropped because it is empty. */
const ZERO_WIDTH_SPACE = '\u200b';

export function translateAttachments(attachments: unknown[], intl: IntlShape): QxBlock[] {
  return readAttachments(attachments).flatMap((attachment) => {
    const content = [
      buildAttachmentAuthorBlocks(attachment),
      textBlock(bold(linked(attachment.title, attachment.title_link))),
      ...besideThumbnail(body(attachment, intl), attachment, intl),
      container(attachment.actions.map(control), {flow: 'horizontal', gap: 'medium'}),
    ];
    const box = container(content, {border: true, accent_color: attachment.color || undefined});
    return [textBlock(attachment.pretext), box].filter(isPresent);
  });
}

function buildAttachmentAuthorBlocks({author_icon, author_name, author_link}: MessageAttachment) {
  return inLine(icon(author_icon, 'Attachment author icon', 20), textBlock(linked(author_name, author_link)));
}

function body(attachment: MessageAttachment, intl: IntlShape): QxBlock[] {
  return [
    textBlock(attachment.text),
    image(attachment.image_url, intl.formatMessage(messages.image), {size: 'medium'}),
    fieldTable(attachment.fields),
    footer(attachment, intl),
  ].filter(isPresent);
}

function besideThumbnail(blocks: QxBlock[], {thumb_url}: MessageAttachment, intl: IntlShape): QxBlock[] {
  const thumbnail = image(thumb_url, intl.formatMessage(messages.image), {size: 'small', is_ornament: true});
  if (!thumbnail) {
    return blocks;
  }
  const beside = blocks.length > 0 ? blocks : [textBlock(ZERO_WIDTH_SPACE)];
  return [columnSet([column('stretch', beside), column('auto', [thumbnail])])];
}

function fieldTable(fields: MessageAttachmentField[]) {
  const rows = groupFieldsIntoRows(fields).map((row) =>
    row.length === 1
      ? container(field(row[0]), {flow: 'vertical', gap: 'none'})
      : columnSet(row.map((each) => column('stretch', field(each), {gap: 'none'}))),
  );
  return container(rows, {flow: 'vertical', gap: 'medium'});
}

function field({title, value}: MessageAttachmentField) {
  return [textBlock(bold(title && `${inOneLine(title)}:`)), textBlock(value)];
}

function footer({footer: text, footer_icon}: MessageAttachment, intl: IntlShape) {
  const footerIcon = icon(footer_icon, intl.formatMessage(messages.footerIcon), 16);
  return text ? inLine(footerIcon, textBlock(text, {is_subtle: true, size: 'small'})) : undefined;
}

function control(action: PostAction): QxBlock {
  const {id: action_id, name, type, style, tooltip, data_source, default_option, disabled, cookie, options} = action;
  return type === 'select'
    ? {
        type: 'static_select',
        action_id,
        disabled,
        cookie,
        placeholder: name,
        options: isServerDataSource(data_source) ? undefined : options,
        initial_option: default_option,
        data_source,
      }
    : {type: 'button', action_id, disabled, cookie, text: name, style: parseQxButtonStyle(style), tooltip};
}

function inLine(first?: QxBlock, second?: QxBlock) {
  return first && second ? container([first, second], {flow: 'horizontal', gap: 'small'}) : (first ?? second);
}

function icon(url: string, label: string, side: number) {
  return image(url, label, {size: 'auto', max_width: side, max_height: side, is_ornament: true});
}

function image(url: string, label: string, fields: Partial<QxImage>): QxImage | undefined {
  return url ? {type: 'image', url, alt_text: label, ...fields} : undefined;
}

function linked(label: string, link: string): string {
  const text = inOneLine(label);
  return text && link && isUrlSafe(link)
    ? `[${text}](<${link.replace(/[\\<>&]/g, '\\$&').replaceAll('`', '%60')}>)`
    : text;
}

/** Keeps the formatting, but no sign with which the text could end the link or bold type around it. */
function inOneLine(text: string): string {
  return text
    .trim()
    .replace(/\s+/g, ' ')
    .replace(/`[^`]+`|\\.|[[\]\\]/g, (found) => (found.length > 1 ? found : `\\${found}`));
}

function bold(text: string): string {
  return text && `**${text}**`;
}
