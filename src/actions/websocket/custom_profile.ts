import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {customProfileAttributeId} from '@/database/operator/keys';
import type {CustomProfileValues, RawCustomProfileField} from '@/types/custom_profile';
import type {WebSocketMessage} from '@/types/websocket';

import {parseField} from './parse_field';

const BLANK_FIELD = {group_id: '', name: '', type: '', target_id: '', target_type: '', create_at: 0, update_at: 0};

export async function handleCustomProfileAttributesValuesUpdatedEvent(
  serverUrl: string,
  {data: {user_id, values}}: WebSocketMessage<{user_id: string; values: CustomProfileValues}>,
) {
  const {operator} = getServerDatabaseAndOperator(serverUrl);
  const attributes = Object.entries(values).map(([field_id, value]) => ({
    id: customProfileAttributeId(field_id, user_id),
    field_id,
    user_id,
    value,
  }));
  await operator.handleCustomProfileAttributes({attributes, prepareRecordsOnly: false});
}

export async function handleCustomProfileAttributesFieldUpdatedEvent(serverUrl: string, event: WebSocketMessage) {
  const field = parseField<RawCustomProfileField>(event, 'field');
  if (field) {
    await storeField(serverUrl, field);
  }
}

export function handleCustomProfileAttributesFieldDeletedEvent(
  serverUrl: string,
  {data}: WebSocketMessage<{field_id: string}>,
) {
  return storeField(serverUrl, {...BLANK_FIELD, id: data.field_id, attrs: {}, delete_at: Date.now()});
}

function storeField(serverUrl: string, field: RawCustomProfileField) {
  const {operator} = getServerDatabaseAndOperator(serverUrl);
  return operator.handleCustomProfileFields({fields: [field], prepareRecordsOnly: false});
}
