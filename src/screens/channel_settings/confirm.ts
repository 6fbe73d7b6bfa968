import type {IntlShape} from 'react-intl';

import {askUser} from '@/managers/alerts';

/** Asked before a change that every member of the channel will meet. */
export async function confirm(intl: IntlShape, title: string, text: string): Promise<boolean> {
  const answer = await askUser(title, text, [
    {text: intl.formatMessage({id: 'channel_info.alertNo', defaultMessage: 'No'}), style: 'cancel'},
    {text: intl.formatMessage({id: 'channel_info.alertYes', defaultMessage: 'Yes'}), style: 'default'},
  ]);
  return answer.style !== 'cancel';
}
