/*
 * Applies a partial change of a run to the local database, or falls back to fetching the whole
 * run. `storeRunChange` loads the stored checklists and tasks, and `readChange` turns each
 * checklist's part into rows, tasks that leave, and a verdict on whether the part fits. The
 * verdicts come before any write: one misfit discards the partial change and leads to the full
 * fetch. Otherwise the records are only prepared at first, and then handed over together with the
 * deletions.
 */
import {remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {TACTORA_TABLES} from '@/constants/database';
import {recordsIn} from '@/database/operator/input';
import {prepareDeletes} from '@/database/operator/pipeline';
import {has} from '@/database/records/conditions';
import type {RawChecklist, RawChecklistItem, RawTactoraRun} from '@/types/tactora';

import {isFollowed} from './followed';
import {getTactoraRunById, queryTactoraChecklistByRun} from './queries';
import {fetchAndStoreRun, getShownRuns} from './storing';

/** What a server sends when only a part of a run has changed. */
export type RunChange = {
  id: string;
  tactora_run_updated_at: number;
  changed_fields: Partial<Omit<RawTactoraRun, 'checklists'>> & {checklists?: ChecklistChange[] | null};
};

type ChecklistChange = {
  id: string;
  checklist_updated_at: number;
  /** The ids of all tasks of the checklist, in their order. Missing when that is unchanged. */
  items_order?: string[] | null;
  fields?: Partial<RawChecklist>;
  item_inserts?: RawChecklistItem[] | null;
  item_updates?: Array<{id: string; checklist_item_updated_at: number; fields?: Partial<RawChecklistItem>}> | null;
};

/** Stores the change. If it does not fit what is stored, the whole run is fetched. */
export function storeRunChange(serverUrl: string, change: RunChange) {
  return remoteAction('storeRunChange', serverUrl, async ({client, database, operator}) => {
    const run = await getTactoraRunById(database, change.id);
    // A change to a run that is not stored, or whose channel is not followed, is dropped without a
    // fetch.
    if (!run || !isFollowed(serverUrl, run.channelId)) {
      return {};
    }
    const {checklists, ...fields} = change.changed_fields;
    const ofRun = queryTactoraChecklistByRun(database, run.id);
    const [storedLists, storedItems] = await Promise.all([
      ofRun.fetchIds(),
      database.table(TACTORA_TABLES.TACTORA_CHECKLIST_ITEM).where(has(ofRun)).fetch(),
    ]);
    const changes = recordsIn(checklists, 'checklist changes').map((entry) =>
      readChange(
        entry,
        storedItems.filter(({checklistId}) => checklistId === entry.id),
      ),
    );
    // The `in` test looks at the key alone, so an `items_order` of the run itself leads to the
    // full fetch even when its value is null. A checklist that is not stored does too, since its
    // change may hold only some of its fields.
    if ('items_order' in fields || changes.some(({list, fits}) => !fits || !storedLists.includes(list.id))) {
      await fetchAndStoreRun(serverUrl, client, run.id);
      return {};
    }

    const runs = [{...fields, id: run.id, update_at: change.tactora_run_updated_at}];
    const lists = changes.map(({list}) => ({...list, run_id: run.id}));
    const items = changes.flatMap((entry) => entry.items);
    const prepareRecordsOnly = true;
    const stored = [
      operator.handleTactoraRun({runs, keptIds: getShownRuns(serverUrl), processChildren: true, prepareRecordsOnly}),
      lists.length > 0 ? operator.handleTactoraChecklist({checklists: lists, prepareRecordsOnly}) : undefined,
      items.length > 0 ? operator.handleTactoraChecklistItem({items, prepareRecordsOnly}) : undefined,
    ];
    // A task that leaves one checklist may have moved to another.
    const arriving = new Set(items.map(({id}) => id));
    // If checklist 1 no longer lists task T and checklist 2 inserts it, T is both leaving and
    // arriving. Deleting it here would undo the move.
    const gone = changes.flatMap(({leaving}) => leaving).filter(({id}) => !arriving.has(id));
    await storeChanges(operator, [...stored, prepareDeletes(gone)], 'storeRunChange');
    return {};
  });
}

/**
 * `stored` must hold only the tasks of this one checklist: an id that is neither there nor among
 * the inserts makes the change a misfit.
 */
function readChange<Item extends {id: string; updateAt: number}>(change: ChecklistChange, stored: Item[]) {
  const {id, checklist_updated_at, items_order: order, fields = {}} = change;
  const inserts = recordsIn(change.item_inserts, 'new tasks');
  const updates = recordsIn(change.item_updates, 'task changes');
  const known = new Set([...stored, ...inserts].map((item) => item.id));
  // Others may have moved another task to the place of one that was just changed here. `changeTask` says more.
  const isInDoubt = order && stored.some(({updateAt}) => updateAt === 0);
  const tellsSomething = [Object.keys(fields), inserts, updates].some(({length}) => length > 0);
  // With A and B stored, C inserted and the order [A, C], the change fits and B leaves. With the
  // order [A, D] it does not fit, as D is unknown. An empty order fits and makes all stored tasks
  // leave. Without an order nothing leaves, but the change must then hold a field, an insert or an
  // update.
  return {
    fits:
      !isInDoubt &&
      updates.every((item) => known.has(item.id)) &&
      (order?.every((itemId) => known.has(itemId)) ?? tellsSomething),
    list: {...fields, id, update_at: checklist_updated_at, items_order: order},
    items: [
      ...inserts.map((item) => ({...item, checklist_id: id})),
      ...updates.map((item) => ({
        ...item.fields,
        id: item.id,
        checklist_id: id,
        update_at: item.checklist_item_updated_at,
      })),
    ],
    leaving: order ? stored.filter((item) => !order.includes(item.id)) : [],
  };
}
