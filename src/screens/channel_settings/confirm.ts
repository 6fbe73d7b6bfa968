import type {IntlShape} from 'react-intl';

import {askYesOrNo} from '@/managers/alerts';

/** Asked before a change that every member of the channel will meet. */
export function confirm(intl: IntlShape, title: string, question: string): Promise<boolean> {
  return askYesOrNo(intl, {
    title,
    question,
    no: intl.formatMessage({id: 'channel_info.alertNo', defaultMessage: 'No'}),
    yes: intl.formatMessage({id: 'channel_info.alertYes', defaultMessage: 'Yes'}),
  });
}
