/*
 * Stores runs with their checklists, items and attributes, and limits how many finished runs stay.
 * Records may be partial, and the rules below decide when a stored row takes a change. With
 * `processChildren`, the work goes down from runs to checklists to items, and each level hands its
 * id to its children. Lists of checklists and items also select the stored rows that they replace,
 * so that missing ones are deleted. The prepared changes of all levels are gathered before
 * `finish` gets them.
 */
import {TACTORA_TABLES} from '@/constants/database';
import {not, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

import type {HandlerArgs} from './base';
import {received, recordsIn} from './input';
import {collectModels} from './models';
import {prepareRecords, type RecordRules} from './pipeline';
import {ServerDataOperatorBase} from './server_base';
import {
  type PartialChecklist,
  type PartialItem,
  type PartialRun,
  type PartialRunField,
  type PartialRunValue,
  transformTactoraChecklistItemRecord,
  transformTactoraChecklistRecord,
  transformTactoraRunPropertyFieldRecord,
  transformTactoraRunPropertyValueRecord,
  transformTactoraRunRecord,
} from './tactora_transformers';

const {TACTORA_CHECKLIST, TACTORA_CHECKLIST_ITEM, TACTORA_RUN, TACTORA_RUN_ATTRIBUTE, TACTORA_RUN_ATTRIBUTE_VALUE} =
  TACTORA_TABLES;

/**
 * This limits the older runs that are kept beside those of a call, not the total: a call that
 * stores eight finished runs leaves all eight.
 */
const FINISHED_RUNS_KEPT = 5;

/**
 * With `processChildren`, the checklists, items and attributes inside the records are stored too. What a list of
 * checklists or items does not name is deleted. An empty list counts only if its order is empty as well.
 */
type ChildrenOption = {processChildren?: boolean};

/** Runs that stay, however old and finished they are. */
type KeepOption = {keptIds?: ReadonlySet<string>};

const RUNS: RecordRules<typeof TACTORA_RUN, PartialRun> = {
  tableName: TACTORA_RUN,
  transformer: transformTactoraRunRecord,
  shouldUpdate: hasOtherUpdateTime,
};

const CHECKLISTS: RecordRules<typeof TACTORA_CHECKLIST, PartialChecklist> = {
  tableName: TACTORA_CHECKLIST,
  transformer: transformTactoraChecklistRecord,
  shouldUpdate: hasOtherUpdateTime,
};

const ITEMS: RecordRules<typeof TACTORA_CHECKLIST_ITEM, PartialItem> = {
  tableName: TACTORA_CHECKLIST_ITEM,
  transformer: transformTactoraChecklistItemRecord,
  // An item can move to another checklist without a new update time. A change that names no
  // checklist is not a move, so it is compared with the stored one.
  shouldUpdate: (stored, item) =>
    hasOtherUpdateTime(stored, item) || (item.checklist_id ?? stored.checklistId) !== stored.checklistId,
};

/**
 * Attributes and their values have no `shouldUpdate`, so no update time is compared for them here.
 */
const FIELDS: RecordRules<typeof TACTORA_RUN_ATTRIBUTE, PartialRunField> = {
  tableName: TACTORA_RUN_ATTRIBUTE,
  transformer: transformTactoraRunPropertyFieldRecord,
};

const VALUES: RecordRules<typeof TACTORA_RUN_ATTRIBUTE_VALUE, PartialRunValue> = {
  tableName: TACTORA_RUN_ATTRIBUTE_VALUE,
  transformer: transformTactoraRunPropertyValueRecord,
};

export class TactoraHandler extends ServerDataOperatorBase {
  /** Every call also deletes all but the newest few finished runs. */
  async handleTactoraRun({
    runs,
    processChildren,
    keptIds,
    prepareRecordsOnly,
  }: HandlerArgs<'runs', PartialRun> & ChildrenOption & KeepOption) {
    const {database} = this;
    const raws = received('handleTactoraRun', {runs});
    // An empty list ends here, before old finished runs are looked up, so it deletes none.
    if (raws.length === 0) {
      return [];
    }
    const changes = collectModels(database, [
      prepareRuns(database, raws, keptIds),
      processChildren ? prepareContentsOfRuns(database, raws) : [],
    ]);
    return this.finish('handleTactoraRun batch', prepareRecordsOnly, changes);
  }

  handleTactoraChecklist({
    checklists,
    processChildren,
    prepareRecordsOnly,
  }: HandlerArgs<'checklists', PartialChecklist> & ChildrenOption) {
    const {database} = this;
    const raws = received('handleTactoraChecklist', {checklists});
    // No query of stored checklists is passed, so a checklist that this list lacks is not deleted.
    // Items inside the given checklists can still be.
    const changes = collectModels(database, [
      prepareRecords(database, CHECKLISTS, raws),
      processChildren ? prepareItemsOfChecklists(database, raws) : [],
    ]);
    return this.finish('handleTactoraChecklist batch', prepareRecordsOnly, changes);
  }

  handleTactoraChecklistItem({items, prepareRecordsOnly}: HandlerArgs<'items', PartialItem>) {
    const changes = prepareRecords(this.database, ITEMS, received('handleTactoraChecklistItem', {items}));
    return this.finish('handleTactoraChecklistItem batch', prepareRecordsOnly, changes);
  }

  handleTactoraRunPropertyField({propertyFields, prepareRecordsOnly}: HandlerArgs<'propertyFields', PartialRunField>) {
    return this.handleRecords('handleTactoraRunPropertyField', {propertyFields}, prepareRecordsOnly, FIELDS);
  }

  handleTactoraRunPropertyValue({propertyValues, prepareRecordsOnly}: HandlerArgs<'propertyValues', PartialRunValue>) {
    return this.handleRecords('handleTactoraRunPropertyValue', {propertyValues}, prepareRecordsOnly, VALUES);
  }
}

/** The runs that this call stores always stay; the newest other finished ones fill the places that are left. */
async function prepareRuns(database: Database, runs: readonly PartialRun[], keptIds: ReadonlySet<string> = new Set()) {
  // An `endAt` of 0 marks an open run. The order, newest first, is what `slice` below relies on. A
  // run that finishes with this very call is not found here but in `changed`.
  const finished = await database
    .table(TACTORA_RUN)
    .where({endAt: not(0)})
    .sortBy('createAt', 'desc')
    .fetch();
  const changed = await prepareRecords(database, RUNS, runs);
  // The ids come from the given runs and not from `changed`, which lacks the runs whose update
  // time is the same. Those must stay too.
  const staying = new Set([...runs.map(({id}) => id), ...keptIds]);
  const others = finished.filter(({id}) => !staying.has(id));
  // A run can be in both lists, as the same object, and the set then counts it once. Reading
  // `endAt` after the changes were prepared leaves out a run that was just opened again.
  const stayingFinished = new Set([...changed, ...finished].filter((run) => run.endAt !== 0 && staying.has(run.id)));
  // Example: r1 to r8 are stored, r9 comes in finished and r2 is kept. Two places are taken, so
  // the first three others, r8, r7 and r6, stay and the rest are deleted. Without `Math.max`, six
  // staying runs would give -1, and `slice` would then pick just the oldest.
  const deletes = others
    .slice(Math.max(0, FINISHED_RUNS_KEPT - stayingFinished.size))
    .map((run) => run.prepareDestroyWithRelations());
  return [...changed, ...(await Promise.all(deletes)).flat()];
}

function prepareContentsOfRuns(database: Database, runs: readonly PartialRun[]) {
  const fields = runs.flatMap((run) => recordsIn(run.property_fields, TACTORA_RUN_ATTRIBUTE));
  const values = runs.flatMap((run) => recordsIn(run.property_values, TACTORA_RUN_ATTRIBUTE_VALUE));
  return collectModels(database, [
    prepareChecklistsOfRuns(database, runs),
    prepareRecords(database, FIELDS, fields),
    prepareRecords(database, VALUES, values),
  ]);
}

async function prepareChecklistsOfRuns(database: Database, runs: readonly PartialRun[]) {
  const checklists = runs.flatMap((run) =>
    recordsIn(run.checklists, TACTORA_CHECKLIST).map((checklist) => ({...checklist, run_id: run.id})),
  );
  // An emptied run has no checklist to carry its id, so it must be added to the query by hand. A
  // run that came without its lists is in neither group, and its stored checklists are not
  // touched.
  const emptied = runs.filter((run) => isEmptied(run, run.checklists));
  const runIds = [...checklists.map(({run_id}) => run_id), ...emptied.map(({id}) => id)];
  const ofTheseRuns = database.table(TACTORA_CHECKLIST).where({runId: oneOf(runIds)});
  // This has to finish before the items are prepared, because only the result tells which
  // checklists are being deleted.
  const changed = await prepareRecords(database, CHECKLISTS, checklists, ofTheseRuns);
  const deletedIds = changed.filter((checklist) => checklist.pending === 'destroy').map(({id}) => id);
  return collectModels(database, [changed, prepareItemsOfChecklists(database, checklists, deletedIds)]);
}

function prepareItemsOfChecklists(
  database: Database,
  checklists: readonly PartialChecklist[],
  deletedChecklistIds: readonly string[] = [],
) {
  const items = checklists.flatMap((checklist) =>
    recordsIn(checklist.items, TACTORA_CHECKLIST_ITEM).map((item) => ({...item, checklist_id: checklist.id})),
  );
  const emptied = checklists.filter((checklist) => isEmptied(checklist, checklist.items)).map(({id}) => id);
  // Stored items are looked up in three kinds of checklists: those with items, emptied ones, and
  // deleted ones. An item that moved from a deleted checklist to a given one is among `items`, so
  // it is updated and not deleted.
  const checklistId = oneOf([...items.map((item) => item.checklist_id), ...emptied, ...deletedChecklistIds]);
  return prepareRecords(database, ITEMS, items, database.table(TACTORA_CHECKLIST_ITEM).where({checklistId}));
}

/** Some answers leave the contents out, and many servers send null for an empty list. */
function isEmptied(parent: {items_order?: string[] | null}, contents?: readonly unknown[] | null): boolean {
  // Undefined means left out, while null and an empty array both mean empty. Contents and order
  // must agree: null items with an order of ['1'], or with no order at all, delete nothing.
  return contents !== undefined && !contents?.length && parent.items_order !== undefined && !parent.items_order?.length;
}

/** The time need not be later. Any other time means that the record has changed. */
function hasOtherUpdateTime(stored: {updateAt: number}, change: {update_at?: number}): boolean {
  // A change without a time also differs from any stored number, so it is taken as changed.
  return stored.updateAt !== change.update_at;
}
