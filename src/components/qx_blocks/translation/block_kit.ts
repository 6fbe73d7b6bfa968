import {safeArrayCast} from '@/utils/json';
import {chunk} from '@/utils/lists';
import {ensureString, isRecord} from '@/utils/type_tests';

import {parseQxButtonStyle, type QxBlock, type QxButton, type QxImage, type QxStaticSelect} from '../model';
import {column, columnSet, container, type Source, textBlock, translateEach} from './parts';

export function translateBlockKit(blocks: unknown[]): QxBlock[] {
  return translateEach(blocks, (block): QxBlock | undefined => {
    switch (block.type) {
      case 'section':
        return section(block);
      case 'header':
        return textBlock(textOf(block.text) && `# ${textOf(block.text)}`);
      case 'markdown':
        return textOf(block).trim() ? textBlock(textOf(block)) : undefined;
      case 'divider':
        return {type: 'divider'};
      case 'actions':
        return container(
          translateEach(block.elements, (source) => button(source) ?? select(source)),
          {flow: 'horizontal'},
        );
      default:
        return image(block, 'large');
    }
  });
}

function section({text, fields, accessory}: Source) {
  const pairs = chunk(safeArrayCast(fields).map(textOf).filter(Boolean), 2);
  const rows = pairs.map((pair) =>
    pair.length === 1 ? textBlock(pair[0]) : columnSet(pair.map((field) => column('stretch', [textBlock(field)]))),
  );
  const main = container([textBlock(textOf(text)), ...rows]);
  const aside = isRecord(accessory) ? (button(accessory) ?? image(accessory, 'small')) : undefined;
  return main && aside ? container([columnSet([column('stretch', main.content), column('auto', [aside])])]) : main;
}

function button(source: Source): QxButton | undefined {
  const text = textOf(source.text);
  const action_id = ensureString(source.action_id);
  return source.type === 'button' && text && action_id
    ? {type: 'button', text, action_id, style: parseQxButtonStyle(ensureString(source.style))}
    : undefined;
}

function select(source: Source): QxStaticSelect | undefined {
  const placeholder = textOf(source.placeholder);
  const action_id = ensureString(source.action_id);
  const offered = translateEach(source.options, ({text, value}) => ({text: textOf(text), value: ensureString(value)}));
  const options = offered.filter(({text, value}) => text && value);
  return source.type === 'static_select' && placeholder && action_id && options.length > 0
    ? {type: 'static_select', action_id, placeholder, options}
    : undefined;
}

function image(source: Source, size: QxImage['size']): QxImage | undefined {
  const [url, alt_text] = [source.image_url, source.alt_text].map(ensureString);
  return source.type === 'image' && url && alt_text
    ? {type: 'image', url, alt_text, title: textOf(source.title) || undefined, size}
    : undefined;
}

function textOf(textObject: unknown): string {
  return isRecord(textObject) ? ensureString(textObject.text) : '';
}
