import {map, type Observable} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {General} from '@/constants/general';
import type {DraftModel} from '@/database/models/draft';
import {anyOf, has, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';

const {CHANNEL, DRAFT} = QX_TABLES.SERVER;

/** The channel's own draft, or with `rootId` that of a reply. */
function queryDraft(database: Database, channelId: string, rootId = '') {
  return database.table(DRAFT).where({channelId, rootId});
}

export function getDraft(database: Database, channelId: string, rootId = '') {
  return queryDraft(database, channelId, rootId).fetchFirst();
}

export function observeDraft(database: Database, channelId: string, rootId = '') {
  return queryDraft(database, channelId, rootId).observeFirst();
}

/** The channels in whose composer something waits. */
export function observeChannelIdsWithDraft(database: Database): Observable<Set<string>> {
  return database
    .table(DRAFT)
    .where({rootId: ''})
    .observe(['message', 'files', 'metadata'])
    .pipe(map((drafts) => new Set(drafts.filter(holdsSomething).map(({channelId}) => channelId))));
}

function holdsSomething({message, files, metadata}: DraftModel) {
  return Boolean(message || files.length > 0 || metadata?.priority?.priority !== '');
}

export function observeDraftById(database: Database, draftId: string) {
  return database.table(DRAFT).where({id: draftId}).observeFirst();
}

/** Direct and group conversations belong to every team; archived channels to none. */
export function queryDraftsForTeam(database: Database, teamId: string) {
  const channels = database
    .table(CHANNEL)
    .where({deleteAt: 0}, anyOf({teamId}, {type: oneOf([General.DM_CHANNEL, General.GM_CHANNEL])}));
  return database.table(DRAFT).where(has(channels)).sortBy('updateAt', 'desc');
}

export function observeDraftsForTeam(database: Database, teamId: string) {
  return queryDraftsForTeam(database, teamId).observe(['updateAt']);
}
