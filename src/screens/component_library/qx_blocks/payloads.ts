import type {IntlShape} from 'react-intl';

import type {QxBlock} from '@/components/qx_blocks/model';
import {isAdaptiveCard, translateAdaptiveCards} from '@/components/qx_blocks/translation/adaptive_cards';
import {translateAttachments} from '@/components/qx_blocks/translation/attachments';
import {translateBlockKit} from '@/components/qx_blocks/translation/block_kit';
import {translateQXBlocks} from '@/components/qx_blocks/translation/native';

export const FORMAT_IDS = ['qx_blocks', 'attachments', 'block_kit', 'adaptive_cards'] as const;

export type FormatId = (typeof FORMAT_IDS)[number];

export const FORMAT_LABELS: Record<FormatId, string> = {
  qx_blocks: 'QX blocks (canonical qx_blocks)',
  attachments: 'Attachments (props.attachments)',
  block_kit: 'Block Kit (props.blocks)',
  adaptive_cards: 'Adaptive Cards (props.cards)',
};

type Format = {translate: (list: unknown[], intl: IntlShape) => QxBlock[]; shapeError: string; sample: unknown[]};

const FORMATS: Record<FormatId, Format> = {
  qx_blocks: {
    translate: (list) => translateQXBlocks(list),
    shapeError: 'Top-level JSON value must be an array of qx blocks.',
    sample: [
      {type: 'text', text: 'Hello **from** qx blocks'},
      {type: 'button', text: 'Sample action', style: 'primary', action_id: 'component_library_demo'},
    ],
  },
  attachments: {
    translate: translateAttachments,
    shapeError: 'Expected a JSON array of attachment objects (same as props.attachments).',
    sample: [
      {
        color: '#36a64f',
        pretext: 'Optional pretext',
        title: 'Attachment title',
        title_link: 'https://example.com',
        text: 'Body *markdown* text',
      },
    ],
  },
  block_kit: {
    translate: translateBlockKit,
    shapeError: 'Expected a JSON array of Block Kit blocks (same as props.blocks).',
    sample: [
      {type: 'section', text: {type: 'mrkdwn', text: '*Hello* from Block Kit'}},
      {type: 'divider'},
      {
        type: 'actions',
        elements: [{type: 'button', text: {type: 'plain_text', text: 'OK'}, action_id: 'block_kit_demo'}],
      },
    ],
  },
  adaptive_cards: {
    translate: translateAdaptiveCards,
    shapeError:
      'Expected a JSON array of Adaptive Card objects, or one object with type "AdaptiveCard" (same as props.cards).',
    sample: [
      {
        type: 'AdaptiveCard',
        $schema: 'https://example.com/schemas/adaptive-card.json',
        version: '1.5',
        body: [{type: 'TextBlock', text: 'Hello from an Adaptive Card', wrap: true}],
      },
    ],
  },
};

export function sampleOf(format: FormatId): string {
  return JSON.stringify(FORMATS[format].sample, null, 2);
}

/** Translates as for a post, but without the limits. */
export function parsePayload(text: string, format: FormatId, intl: IntlShape): {blocks?: QxBlock[]; error?: string} {
  if (!text.trim()) {
    return {error: 'Enter JSON for the selected format.'};
  }
  const {translate, shapeError} = FORMATS[format];
  try {
    const value: unknown = JSON.parse(text);
    const list = format === 'adaptive_cards' && isAdaptiveCard(value) ? [value] : value;
    return Array.isArray(list) ? {blocks: translate(list, intl)} : {error: shapeError};
  } catch (error) {
    return {error: (error instanceof Error && error.message) || 'Invalid JSON.'};
  }
}
