import type {IntlShape} from 'react-intl';

import {TOO_LONG} from '@/components/markdown/too_long';
import type {PostProps} from '@/types/post';
import {getFullErrorMessage} from '@/utils/errors';
import {safeArrayCast} from '@/utils/json';
import {logDebug} from '@/utils/log';

import type {QxBlock} from '../model';
import {translateAdaptiveCards} from './adaptive_cards';
import {translateAttachments} from './attachments';
import {translateBlockKit} from './block_kit';
import {applyBlockTranslationLimits} from './limits';
import {translateQXBlocks} from './native';

type IntegrationFormat = 'qx_block' | 'block' | 'card' | 'attachment';

type Format = {key: string; name: IntegrationFormat; translate: (list: unknown[], intl: IntlShape) => QxBlock[]};

/** The first format that a post contains is used, even if none of its blocks can be shown. */
const FORMATS: Format[] = [
  {key: 'qx_blocks', name: 'qx_block', translate: (list) => translateQXBlocks(list)},
  {key: 'blocks', name: 'block', translate: translateBlockKit},
  {key: 'cards', name: 'card', translate: translateAdaptiveCards},
  {key: 'attachments', name: 'attachment', translate: translateAttachments},
];

/** The blocks to draw for a post, or `undefined` if it is not an interactive message. Never throws. */
export function translatePostProps(props: PostProps, intl: IntlShape): QxBlock[] | undefined {
  const format = formatOf(props);
  if (!format) {
    return undefined;
  }
  try {
    const {blocks, isCut} = applyBlockTranslationLimits(format.translate(safeArrayCast(props[format.key]), intl));
    return isCut ? [...blocks, {type: 'text', text: intl.formatMessage(TOO_LONG), is_subtle: true}] : blocks;
  } catch (error) {
    logDebug('error on translatePostProps', getFullErrorMessage(error));
    return buildTranslationErrorBlocks(intl);
  }
}

export function getPostInteractiveIntegrationFormat(props: PostProps): IntegrationFormat {
  return formatOf(props)?.name ?? 'attachment';
}

function formatOf(props: PostProps): Format | undefined {
  return FORMATS.find(({key}) => safeArrayCast(props[key]).length > 0);
}

/** The reason is only logged, because it is technical and not translated. */
function buildTranslationErrorBlocks(intl: IntlShape): QxBlock[] {
  const headline = intl.formatMessage({
    id: 'interactive_messages.translation_error',
    defaultMessage: 'This interactive message could not be displayed.',
  });
  return [
    {type: 'container', accent_color: 'danger', border: true, content: [{type: 'text', text: `**${headline}**`}]},
  ];
}
