import {type ActionFailure, type ActionResult, localAction} from '@/actions/frame';
import {QX_TABLES} from '@/constants/database';
import type {DraftModel} from '@/database/models/draft';
import {getDraft} from '@/database/queries/draft';
import {inOrder} from '@/utils/in_order';

const {DRAFT} = QX_TABLES.SERVER;

export type DraftPlace = {serverUrl: string; channelId: string; rootId: string};

type DraftFields = Partial<Pick<DraftModel, 'files' | 'message' | 'metadata' | 'type' | 'updateAt'>>;

/**
 * Fields to set, also in a new draft. Or else the draft is removed, stays as it is, or the change fails. A draft that
 * would hold nothing any more is removed, too.
 */
type DraftChange = DraftFields | 'remove' | 'keep' | ActionFailure;

const draftOrder = inOrder();

/** Tells the drafts of one server apart. */
export function buildDraftKey({channelId, rootId}: Omit<DraftPlace, 'serverUrl'>): string {
  return `${channelId}-${rootId}`;
}

/**
 * Runs the changes of one draft one after another, so that a late save cannot bring back a text that was just sent.
 * Never await one inside another for the same draft: both would wait for ever.
 */
export function inDraftOrder<T>(serverUrl: string, channelId: string, rootId: string, work: () => Promise<T>) {
  return draftOrder([serverUrl, channelId, rootId], work);
}

/** All draft actions go through here. `decide` gets the draft as the earlier changes have left it. */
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
      const create = () =>
        database
          .table(DRAFT)
          .prepareCreate((row) => Object.assign(row, {channelId, rootId, updateAt: Date.now()}, change));
      const {message, files, metadata} = stored ?? {};
      const isLeft = change !== 'remove' && holdsSomething({message, files, metadata, ...change});
      const draft = isLeft
        ? (stored?.prepareUpdate((row) => Object.assign(row, change)) ?? create())
        : stored?.prepareDestroyPermanently();
      if (draft) {
        await operator.batchRecords([draft], name);
      }
      return {draft};
    }),
  );
}

/**
 * Whether the draft is worth keeping: for its text, its files, or a priority or burn time that the next message is to
 * have.
 */
function holdsSomething({message, files, metadata}: DraftFields): boolean {
  const {priority, borConfig} = metadata ?? {};
  return Boolean(message || files?.length || priority?.priority || priority?.requested_ack || borConfig?.enabled);
}
