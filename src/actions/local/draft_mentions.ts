import type {MentionPick} from '@/types/draft';
import {getMentionPicks, VESK_MENTIONS_KEY, withMentionPick} from '@/utils/mention_names';

import {changeDraft} from './draft_change';

/** `text` is the composer's before the pick, without the term that was being typed. */
export function addDraftMentionPick(
  serverUrl: string,
  channelId: string,
  rootId: string,
  pick: MentionPick,
  text: string,
) {
  return changeDraft('addDraftMentionPick', {serverUrl, channelId, rootId}, (draft) => ({
    metadata: {...draft?.metadata, [VESK_MENTIONS_KEY]: withMentionPick(getMentionPicks(draft?.metadata), pick, text)},
    updateAt: draft?.updateAt ?? Date.now(),
  }));
}
