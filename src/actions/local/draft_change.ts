import {type ActionFailure, type ActionResult, localAction} from '@/actions/frame';
import type {DraftModel} from '@/database/models/draft';
import type {ServerDataOperator} from '@/database/operator/server';
import {getDraft} from '@/database/queries/draft';
import {inOrder} from '@/utils/in_order';

export type DraftPlace = {serverUrl: string; channelId: string; rootId: string};

type DraftFields = Partial<Pick<DraftModel, 'files' | 'message' | 'metadata' | 'type' | 'updateAt'>>;

/** Fields to set, in a new draft if there is none; or that the draft goes, stays as it is, or cannot be changed. */
type DraftChange = DraftFields | 'remove' | 'keep' | ActionFailure;

const draftOrder = inOrder();

/**
 * Changes of one draft run one after another: a save that overtook the sending would bring the sent text back.
 * Never wait for one inside another, which would wait for ever.
 */
export function inDraftOrder<T>(serverUrl: string, channelId: string, rootId: string, work: () => Promise<T>) {
  return draftOrder([serverUrl, channelId, rootId], work);
}

/** The frame of all draft actions: `decide` sees the draft as the changes before this one have left it. */
export function changeDraft(
  name: string,
  place: DraftPlace,
  decide: (draft: DraftModel | undefined) => DraftChange,
): Promise<ActionResult<{draft?: DraftModel}>> {
  const {serverUrl, channelId, rootId} = place;
  return inDraftOrder(serverUrl, channelId, rootId, () =>
    localAction(name, serverUrl, async ({database, operator}): Promise<ActionResult<{draft?: DraftModel}>> => {
      const stored = await getDraft(database, channelId, rootId);
      const change = decide(stored);
      if (change === 'keep') {
        return {draft: stored};
      }
      if (change !== 'remove' && 'error' in change) {
        return change;
      }
      const draft =
        change === 'remove'
          ? stored?.prepareDestroyPermanently()
          : (stored ?? (await prepareEmptyDraft(operator, place))).prepareUpdate((row) => Object.assign(row, change));
      if (draft) {
        await operator.batchRecords([draft], name);
      }
      return {draft};
    }),
  );
}

async function prepareEmptyDraft(operator: ServerDataOperator, {channelId, rootId}: DraftPlace) {
  const drafts = [{channel_id: channelId, root_id: rootId}];
  const [draft] = await operator.handleDraft({drafts, prepareRecordsOnly: true});
  return draft;
}
