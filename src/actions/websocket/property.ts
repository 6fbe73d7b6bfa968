import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import type {RawPropertyField, RawPropertyValue} from '@/types/property';
import type {WebSocketMessage} from '@/types/websocket';

import {parseField} from './parse_field';

export async function handlePropertyFieldCreatedOrUpdated(serverUrl: string, event: WebSocketMessage) {
  const field = parseField<RawPropertyField>(event, 'property_field');
  if (field) {
    const {operator} = getServerDatabaseAndOperator(serverUrl);
    await operator.handlePropertyFields({fields: [field], prepareRecordsOnly: false});
  }
}

export async function handlePropertyFieldDeleted(serverUrl: string, {data}: WebSocketMessage<{field_id?: string}>) {
  if (data.field_id) {
    const {operator} = getServerDatabaseAndOperator(serverUrl);
    const fields = [{id: data.field_id, delete_at: Date.now()}];
    await operator.handlePropertyFields({fields, prepareRecordsOnly: false});
  }
}

export async function handlePropertyValuesUpdated(serverUrl: string, event: WebSocketMessage) {
  const values = parseField<RawPropertyValue[]>(event, 'values');
  if (values?.length) {
    const {operator} = getServerDatabaseAndOperator(serverUrl);
    await operator.handlePropertyValues({values, prepareRecordsOnly: false});
  }
}
