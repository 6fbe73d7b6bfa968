import {useMemo} from 'react';

import {createChangeable} from '@/actions/changeable';
import type {ActionResult} from '@/actions/frame';
import {updateDraftBoRConfig, updateDraftPriority} from '@/actions/local/draft';
import {buildDraftKey, type DraftPlace} from '@/actions/local/draft_change';
import type {DraftModel} from '@/database/models/draft';
import {removals} from '@/managers/draft_uploads';
import {tellingFailure} from '@/managers/snack_bar';
import type {BurnOnReadConfig, DraftMetadata, MentionPick} from '@/types/draft';
import type {FileInfo} from '@/types/file';
import type {PostPriority} from '@/types/post';
import {startDetached} from '@/utils/detached';
import {withMentionPicks} from '@/utils/marked_text';

const NO_FILES: FileInfo[] = [];
const NO_CHOICE: DraftMetadata = {};

/** What the user has chosen for a draft, while it is being stored. */
const choices = createChangeable<DraftMetadata>();

/**
 * What a message gets besides its text. Each press counts at once: the message may leave before the draft's row knows
 * of it, and must not go unburnt, or with a file that was removed.
 */
export function useDraftContent(place: DraftPlace, draft: DraftModel | undefined, picks: readonly MentionPick[]) {
  const {serverUrl, channelId, rootId} = place;
  const [priorityKey, burnKey] = ['priority', 'burn'].map((name) => `${buildDraftKey(place)} ${name}`);
  const stored = draft?.metadata;
  const priority = choices.useLatest(serverUrl, priorityKey, NO_CHOICE);
  const burning = choices.useLatest(serverUrl, burnKey, NO_CHOICE);
  const metadata = useMemo(
    () => withMentionPicks({...stored, ...priority, ...burning}, picks),
    [stored, priority, burning, picks],
  );

  const attached = draft?.files ?? NO_FILES;
  const removed = removals.useAll(serverUrl);
  const files = useMemo(() => attached.filter(({clientId = ''}) => !removed.has(clientId)), [attached, removed]);

  /**
   * Has a choice count at once, while it is being stored. `storing` runs already: behind an earlier choice, it could
   * come after the message has gone, and count for the next.
   */
  function choose(key: string, choice: DraftMetadata, storing: Promise<ActionResult>) {
    const choosing = choices.change(serverUrl, key, choice, () => storing);
    startDetached(tellingFailure(choosing), 'Storing a choice for a message');
  }
  return {
    metadata,
    files,
    updatePostPriority: (chosen: PostPriority) =>
      choose(priorityKey, {priority: chosen}, updateDraftPriority(serverUrl, channelId, rootId, chosen)),
    updatePostBoRStatus: (chosen: BurnOnReadConfig) =>
      choose(burnKey, {borConfig: chosen}, updateDraftBoRConfig(serverUrl, channelId, rootId, chosen)),
  };
}
