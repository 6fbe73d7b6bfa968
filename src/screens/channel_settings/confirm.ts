import type {IntlShape} from 'react-intl';

import {askYesOrNo} from '@/managers/alerts';

/** For a change that affects every member of the channel. */
export function confirm(intl: IntlShape, title: string, question: string): Promise<boolean> {
  return askYesOrNo(intl, {
    title,
    question,
    no: intl.formatMessage({id: 'channel_info.alertNo', defaultMessage: 'No'}),
    yes: intl.formatMessage({id: 'channel_info.alertYes', defaultMessage: 'Yes'}),
  });
}
