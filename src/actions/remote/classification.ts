import {type ActionResult, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import type {Client} from '@/client/rest';
import {
  CLASSIFICATIONS_CHANNEL_OBJECT_TYPE,
  CLASSIFICATIONS_FIELD_NAME,
  CLASSIFICATIONS_FIELD_TARGET_ID,
  CLASSIFICATIONS_FIELD_TARGET_TYPE,
  CLASSIFICATIONS_GROUP_NAME,
  CLASSIFICATIONS_SYSTEM_OBJECT_TYPE,
  CLASSIFICATIONS_SYSTEM_VALUE_TARGET_ID,
} from '@/constants/classification';
import type {ServerDataOperator} from '@/database/operator/server';
import {getChannelClassificationLevels, getPropertyFieldsByNames} from '@/database/queries/classification';
import {getConfigBooleanValue, getConfigValue} from '@/database/queries/config';
import type {Database} from '@/database/records/database';
import type {RawPropertyField} from '@/types/property';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {logDebug, logError} from '@/utils/log';
import {isMinimumServerVersion, PROPERTY_FIELDS_SEARCH_VERSION} from '@/utils/server_version';
import {ensureString} from '@/utils/type_tests';

const BANNER = 'fetchClassificationBanner';

/** The levels that the server defines and its own level. Unless forced, at most once an hour. */
export async function fetchClassificationBanner(serverUrl: string, {force = false} = {}): Promise<ActionResult> {
  if (!force && !EphemeralStore.shouldFetchClassificationBanner(serverUrl)) {
    logDebug(BANNER, 'skipped; cached data still fresh');
    return {};
  }
  return remoteAction(
    BANNER,
    serverUrl,
    async ({client, database, operator}) => {
      const fields = (await areMarkingsOn(database)) ? await fetchFields(client, database) : [];
      if (fields.some(({group_id}) => !group_id || group_id !== fields[0].group_id)) {
        logError(BANNER, 'Unexpected classification fields');
        return {};
      }
      await (fields.length > 0 ? storeWithServerLevel(client, operator, fields) : deleteStoredFields(operator));
      EphemeralStore.setClassificationBannerFetched(serverUrl);
      return {};
    },
    {log: logError, logText: `${BANNER} Failed to fetch classification banner data`},
  );
}

export function fetchChannelClassificationValue(serverUrl: string, channelId: string): Promise<ActionResult> {
  return remoteAction(
    'fetchChannelClassificationValue',
    serverUrl,
    async ({client, database, operator}) => {
      if (await areMarkingsOn(database)) {
        const objectType = CLASSIFICATIONS_CHANNEL_OBJECT_TYPE;
        const values = await client.getPropertyValues(CLASSIFICATIONS_GROUP_NAME, objectType, channelId);
        await operator.handlePropertyValues({values, targetId: channelId, prepareRecordsOnly: false});
        await refetchIfLevelIsUnknown(serverUrl, database, ensureString(values.at(0)?.value));
      }
      return {};
    },
    {log: logError, logText: 'fetchChannelClassificationValue Failed to fetch channel classification value'},
  );
}

function areMarkingsOn(database: Database): Promise<boolean> {
  return getConfigBooleanValue(database, 'FeatureFlagClassificationMarkings');
}

async function fetchFields(client: Client, database: Database): Promise<RawPropertyField[]> {
  const objectTypes = [CLASSIFICATIONS_SYSTEM_OBJECT_TYPE, CLASSIFICATIONS_CHANNEL_OBJECT_TYPE];
  const target = {target_type: CLASSIFICATIONS_FIELD_TARGET_TYPE, target_id: CLASSIFICATIONS_FIELD_TARGET_ID};
  if (isMinimumServerVersion(await getConfigValue(database, 'Version'), ...PROPERTY_FIELDS_SEARCH_VERSION)) {
    return client.searchPropertyFields(CLASSIFICATIONS_GROUP_NAME, {object_types: objectTypes, ...target});
  }
  const requests = objectTypes.map((objectType) =>
    client.getPropertyFields(CLASSIFICATIONS_GROUP_NAME, objectType, target.target_type, target.target_id),
  );
  return (await Promise.all(requests)).flat();
}

async function storeWithServerLevel(client: Client, operator: ServerDataOperator, fields: RawPropertyField[]) {
  const values = await client.getSystemPropertyValues(CLASSIFICATIONS_GROUP_NAME);
  const changes = [
    operator.handlePropertyFields({fields, groupId: fields[0].group_id, prepareRecordsOnly: true}),
    operator.handlePropertyValues({values, targetId: CLASSIFICATIONS_SYSTEM_VALUE_TARGET_ID, prepareRecordsOnly: true}),
  ];
  await storeChanges(operator, changes, BANNER);
}

async function deleteStoredFields(operator: ServerDataOperator) {
  logDebug(BANNER, 'No classification fields returned');
  const stored = await getPropertyFieldsByNames(operator.database, [CLASSIFICATIONS_FIELD_NAME]);
  if (stored.length > 0) {
    const fields = stored.map(({id}) => ({id, delete_at: Date.now()}));
    await operator.handlePropertyFields({fields, prepareRecordsOnly: false});
  }
}

/** The channel's level may be newer than the stored ones. The server is asked once for each unknown level. */
async function refetchIfLevelIsUnknown(serverUrl: string, database: Database, levelId: string) {
  if (!levelId || EphemeralStore.getClassificationFieldSyncAttempted(serverUrl, levelId)) {
    return;
  }
  const levels = await getChannelClassificationLevels(database);
  if (levels.some(({id}) => id === levelId)) {
    return;
  }
  const result = await fetchClassificationBanner(serverUrl, {force: true});
  if (!('error' in result)) {
    EphemeralStore.setClassificationFieldSyncAttempted(serverUrl, levelId);
  }
}
