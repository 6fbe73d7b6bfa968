import {localAction} from '@/actions/frame';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import type {PrepareOption} from '@/database/operator/base';
import {getRecentReactions} from '@/database/queries/system';
import {getEmojiFirstAlias} from '@/utils/emoji/names';
import {unique} from '@/utils/lists';

const MAXIMUM_RECENT_EMOJI = 27;

/** Puts the emojis at the front of the recently used ones. The last of the names comes first. */
export function addRecentReaction(
  serverUrl: string,
  emojiNames: readonly string[],
  {prepareRecordsOnly}: PrepareOption,
) {
  return localAction('addRecentReaction', serverUrl, async ({database, operator}) => {
    if (emojiNames.length === 0) {
      return {models: []};
    }
    const used = emojiNames.map(getEmojiFirstAlias).reverse();
    const value = unique([...used, ...(await getRecentReactions(database))]).slice(0, MAXIMUM_RECENT_EMOJI);
    const systems = [{id: SYSTEM_IDENTIFIERS.RECENT_REACTIONS, value}];
    return {models: await operator.handleSystem({systems, prepareRecordsOnly})};
  });
}
