import {updateDmGmDisplayName} from '@/actions/local/channel_name';
import {storeAndFollowCRT} from '@/actions/remote/collapsed_threads';
import {fetchPostById} from '@/actions/remote/post';
import {noteEvent, PREFERENCES} from '@/actions/turns';
import {Preferences} from '@/constants/preference';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {prepareDeletes} from '@/database/operator/pipeline';
import {getPostById} from '@/database/queries/post';
import {differsFromLocalNameFormat, queryPreferencesByCategoryAndName} from '@/database/queries/preference';
import type {Database} from '@/database/records/database';
import type {RawPreference} from '@/types/preference';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {logDebug} from '@/utils/log';
import {savesPost} from '@/utils/preference';

import {parseField} from './parse_field';

export function handlePreferenceChangedEvent(serverUrl: string, event: WebSocketMessage) {
  const preference = parseField<RawPreference>(event, 'preference');
  return applyChanges(serverUrl, preference ? [preference] : []);
}

export function handlePreferencesChangedEvent(serverUrl: string, event: WebSocketMessage) {
  return applyChanges(serverUrl, parseField<RawPreference[]>(event, 'preferences') ?? []);
}

export async function handlePreferencesDeletedEvent(serverUrl: string, event: WebSocketMessage) {
  const preferences = parseField<RawPreference[]>(event, 'preferences') ?? [];
  noteEvent(serverUrl, [PREFERENCES]);
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const stored = preferences.map(({category, name}) =>
    queryPreferencesByCategoryAndName(database, category, name).fetch(),
  );
  await operator.batchRecords(prepareDeletes((await Promise.all(stored)).flat()), 'handlePreferencesDeletedEvent');
}

async function applyChanges(serverUrl: string, received: RawPreference[]) {
  noteEvent(serverUrl, [PREFERENCES]);
  if (EphemeralStore.isEnablingCRT(serverUrl)) {
    logDebug('Changed preferences are skipped: CRT is being enabled');
    return;
  }
  const preferences = filterStaleSavedPostPreferences(serverUrl, received);
  if (preferences.length === 0) {
    return;
  }
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  startDetached(handleSavePostAdded(serverUrl, database, preferences), 'Fetching saved posts');

  const isNameFormatNew = await differsFromLocalNameFormat(database, preferences);
  await storeAndFollowCRT(serverUrl, database, () =>
    operator.handlePreferences({preferences, prepareRecordsOnly: false}),
  );
  if (isNameFormatNew) {
    startDetached(updateDmGmDisplayName(serverUrl), 'updateDmGmDisplayName');
  }
}

/** The late echo of saving a post must not undo that the user has unsaved it since. */
function filterStaleSavedPostPreferences(serverUrl: string, preferences: RawPreference[]) {
  return preferences.filter(
    (preference) => !(savesPost(preference) && EphemeralStore.isRecentlyUnsavedSavedPost(serverUrl, preference.name)),
  );
}

async function handleSavePostAdded(serverUrl: string, database: Database, preferences: RawPreference[]) {
  for (const {category, name: postId} of preferences) {
    if (category === Preferences.CATEGORIES.SAVED_POST && !(await getPostById(database, postId))) {
      await fetchPostById(serverUrl, postId);
    }
  }
}
