import {remoteAction} from '@/actions/frame';
import type {Client} from '@/client/rest';
import {customProfileAttributeId} from '@/database/operator/keys';
import {prepareDeletes} from '@/database/operator/pipeline';
import type {ServerDataOperator} from '@/database/operator/server';
import {queryCustomProfileAttributesByUserId, queryCustomProfileFields} from '@/database/queries/custom_profile';
import {noneOf} from '@/database/records/conditions';
import type {RawCustomProfileField} from '@/types/custom_profile';
import {
  type CustomAttribute,
  type CustomAttributeMap,
  convertToAttributesMap,
  convertValueForServer,
  convertValueFromServer,
} from '@/utils/custom_profile';
import {logError} from '@/utils/log';

/** The server's fields with the user's values. A chosen option is given by its id. `filterEmpty` omits empty fields. */
export function fetchCustomProfileAttributes(serverUrl: string, userId: string, {filterEmpty = false} = {}) {
  return remoteAction(
    'fetchCustomProfileAttributes',
    serverUrl,
    async ({client, operator}) => {
      const {fields, attributes} = await askForAttributes(client, userId, filterEmpty);
      await storeFields(operator, fields, attributes);
      await storeAllValues(operator, userId, attributes);
      return {attributes};
    },
    {log: logError, logoutCheck: 'off'},
  );
}

/** Changes the given attributes of the current user, and leaves the others as they are. */
export function updateCustomProfileAttributes(serverUrl: string, userId: string, attributes: CustomAttributeMap) {
  return remoteAction(
    'updateCustomProfileAttributes',
    serverUrl,
    async ({client, operator}) => {
      await sendValues(client, attributes, ({value, type}) => convertValueForServer(value, type));
      await operator.batchRecords(await prepareValues(operator, userId, attributes), 'updateCustomProfileAttributes');
      return {};
    },
    {log: logError},
  );
}

async function askForAttributes(client: Client, userId: string, filterEmpty: boolean) {
  const [fields, values] = await Promise.all([
    client.getCustomProfileAttributeFields(),
    client.getCustomProfileAttributeValues(userId),
  ]);
  const all = fields.map(({id, name, type, attrs}) => ({
    id,
    name,
    type: type || 'text',
    value: convertValueFromServer(values?.[id], type),
    sort_order: attrs?.sort_order,
  }));
  return {fields, attributes: convertToAttributesMap(filterEmpty ? all.filter(({value}) => value) : all)};
}

function sendValues(
  client: Client,
  attributes: CustomAttributeMap,
  valueOf: (attribute: CustomAttribute) => string | string[],
) {
  const values = Array.from(attributes, ([fieldId, attribute]) => [fieldId, valueOf(attribute)]);
  return client.updateCustomProfileAttributeValues(Object.fromEntries(values));
}

/** Stores the fields of these attributes, and deletes those that the server no longer lists. */
async function storeFields(operator: ServerDataOperator, all: RawCustomProfileField[], attributes: CustomAttributeMap) {
  const unlisted = queryCustomProfileFields(operator.database).where({id: noneOf(all.map(({id}) => id))});
  const gone = await unlisted.fetch();
  const fields = all.filter(({id}) => attributes.has(id));
  const changed = fields.length > 0 ? await operator.handleCustomProfileFields({fields, prepareRecordsOnly: true}) : [];
  await operator.batchRecords([...changed, ...prepareDeletes(gone)], 'storeFields');
}

/** The attributes are all that have a value. Other stored values were emptied on the server, and are deleted. */
async function storeAllValues(operator: ServerDataOperator, userId: string, attributes: CustomAttributeMap) {
  const stored = await queryCustomProfileAttributesByUserId(operator.database, userId).fetch();
  const emptied = stored.filter(({fieldId, value}) => value && !attributes.has(fieldId));
  const changed = await prepareValues(operator, userId, attributes);
  await operator.batchRecords([...changed, ...prepareDeletes(emptied)], 'storeAllValues');
}

async function prepareValues(operator: ServerDataOperator, userId: string, byFieldId: CustomAttributeMap) {
  const attributes = Array.from(byFieldId, ([fieldId, {value}]) => ({
    id: customProfileAttributeId(fieldId, userId),
    field_id: fieldId,
    user_id: userId,
    value,
  }));
  return attributes.length > 0 ? operator.handleCustomProfileAttributes({attributes, prepareRecordsOnly: true}) : [];
}
