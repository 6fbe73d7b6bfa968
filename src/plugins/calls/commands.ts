import type {IntlShape} from 'react-intl';

import type {DraftPlace} from '@/actions/local/draft_change';

// Not built yet.
export async function handleCallsSlashCommand(
  _text: string,
  _place: DraftPlace,
  _intl: IntlShape,
): Promise<{handled: boolean; error?: string}> {
  return {handled: false};
}
