import type {QxBlock, QxBlockType, QxColumn} from '@/components/qx_blocks/model';
import {shortenText} from '@/utils/text';

const SUMMARY_LENGTH = 40;

export const BLOCK_TYPE_LABELS: Record<QxBlockType, string> = {
  text: 'Text',
  divider: 'Divider',
  button: 'Button',
  static_select: 'Static select',
  image: 'Image',
  column: 'Column',
  column_set: 'Column set',
  container: 'Container',
  collapsible: 'Collapsible',
};

export const DEFAULT_BLOCKS: Record<QxBlockType, QxBlock> = {
  text: {type: 'text', text: 'New text'},
  divider: {type: 'divider'},
  button: {type: 'button', text: 'Button', action_id: 'action_id', style: 'default'},
  static_select: {
    type: 'static_select',
    action_id: 'select_action',
    placeholder: 'Choose an option',
    options: [
      {text: 'Option A', value: 'a'},
      {text: 'Option B', value: 'b'},
    ],
  },
  image: {type: 'image', url: 'https://example.com/placeholder.png', alt_text: 'Image description'},
  column: columnOf('Column content'),
  column_set: {type: 'column_set', columns: [columnOf('Column 1'), columnOf('Column 2')]},
  container: {type: 'container', content: listOf('Container content')},
  collapsible: {type: 'collapsible', header: listOf('Header'), content: listOf('Collapsed content')},
};

export function blockSummary(block: QxBlock): string {
  switch (block.type) {
    case 'text':
      return shortenText(block.text.replace(/\s+/g, ' ').trim(), SUMMARY_LENGTH) || '(empty text)';
    case 'divider':
      return 'Horizontal rule';
    case 'button':
      return block.text || block.action_id;
    case 'static_select':
      return block.placeholder || block.action_id;
    case 'image':
      return block.alt_text || block.url;
    case 'column':
      return counted(block.items, 'item');
    case 'column_set':
      return counted(block.columns, 'column');
    case 'container':
      return counted(block.content, 'item');
    case 'collapsible':
      return 'Collapsible section';
  }
}

function columnOf(text: string): QxColumn {
  return {type: 'column', items: listOf(text)};
}

function listOf(text: string): QxBlock[] {
  return [{type: 'text', text}];
}

function counted({length}: QxBlock[], noun: string): string {
  return `${length} ${noun}${length === 1 ? '' : 's'}`;
}
