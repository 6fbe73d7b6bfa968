import {ensureString, isPresent, isRecord} from '@/utils/type_tests';

import type {QxBlock, QxButton, QxImage} from '../model';
import {column, columnSet, container, deeper, type Source, textBlock, translateEach} from './parts';

const IMAGE_SIZES = new Map<unknown, QxImage['size']>([
  ['Auto', 'auto'],
  ['Small', 'small'],
  ['Medium', 'medium'],
  ['Large', 'large'],
  ['Stretch', 'stretch'],
]);

const ALIGNMENTS = new Map<unknown, QxImage['horizontal_alignment']>([
  ['Left', 'left'],
  ['Center', 'center'],
  ['Right', 'right'],
]);

const BUTTON_STYLES = new Map<unknown, string>([
  ['positive', 'primary'],
  ['destructive', 'danger'],
]);

export function translateAdaptiveCards(cards: unknown[]): QxBlock[] {
  return cards
    .filter(isAdaptiveCard)
    .flatMap((card) => [...elements(card.body, 0), translateAdaptiveCardActions(card.actions)])
    .filter(isPresent);
}

export function isAdaptiveCard(value: unknown): value is Source {
  return isRecord(value) && value.type === 'AdaptiveCard';
}

function elements(list: unknown, level: number): QxBlock[] {
  return translateEach(list, (source) => element(source, deeper(level)));
}

function element(source: Source, level: number): QxBlock | undefined {
  switch (source.type) {
    case 'TextBlock':
      return textBlock(ensureString(source.text), {
        is_subtle: source.isSubtle === true,
        size: source.size === 'Small' ? 'small' : undefined,
      });
    case 'Container':
      return container(elements(source.items, level));
    case 'ColumnSet': {
      const columns = translateEach(source.columns, ({width, items}) =>
        column(width === 'stretch' ? width : 'auto', elements(items, level)),
      );
      return columns.length > 0 ? columnSet(columns) : undefined;
    }
    case 'Image':
      return ensureString(source.url) ? image(source) : undefined;
    case 'ActionSet':
      return translateAdaptiveCardActions(source.actions);
    default:
      return undefined;
  }
}

function image(source: Source): QxImage {
  return {
    type: 'image',
    url: ensureString(source.url),
    alt_text: ensureString(source.altText),
    size: IMAGE_SIZES.get(source.size),
    max_width: parseAdaptiveCardPixelDimension(source.width),
    max_height: parseAdaptiveCardPixelDimension(source.height),
    image_style: source.style === 'person' ? 'person' : undefined,
    horizontal_alignment: ALIGNMENTS.get(source.horizontalAlignment),
  };
}

function parseAdaptiveCardPixelDimension(value: unknown): number | undefined {
  const text = ensureString(value).trim();
  if (/^\d+px$/i.test(text)) {
    return parseInt(text, 10);
  }
  const pixels = /^\d+(\.\d+)?$/.test(text) ? Number(text) : value;
  return typeof pixels === 'number' && Number.isFinite(pixels) && pixels > 0 ? Math.round(pixels) : undefined;
}

function translateAdaptiveCardActions(actions: unknown) {
  return container(translateEach(actions, button), {flow: 'horizontal'});
}

function button({type, id, title, style}: Source): QxButton | undefined {
  const [action_id, text] = [id, title].map(ensureString);
  return type === 'Action.Submit' && action_id && text
    ? {type: 'button', action_id, text, style: BUTTON_STYLES.get(style) ?? 'default'}
    : undefined;
}
