import {QX_TABLES} from '@/constants/database';
import type {PropertyFieldModel} from '@/database/models/property_field';
import type {PropertyValueModel} from '@/database/models/property_value';
import {oneOf} from '@/database/records/conditions';
import type {Editable} from '@/database/records/model';
import type {RawPropertyField, RawPropertyValue} from '@/types/property';
import {logWarning} from '@/utils/log';

import type {HandlerArgs} from './base';
import {asText, recordsIn, setGiven} from './input';
import {collectModels} from './models';
import {prepareDeletes, prepareRecords, type RecordRules} from './pipeline';
import {ServerDataOperatorBase} from './server_base';

const {PROPERTY_FIELD, PROPERTY_VALUE} = QX_TABLES.SERVER;

/** The id and a `delete_at` are enough to delete a row. */
type Change<Raw> = Partial<Raw> & {id: string; delete_at: number};

const FIELDS: RecordRules<typeof PROPERTY_FIELD, Change<RawPropertyField>> = {
  tableName: PROPERTY_FIELD,
  transformer: transformPropertyFieldRecord,
  isDeleted,
};

const VALUES: RecordRules<typeof PROPERTY_VALUE, Change<RawPropertyValue>> = {
  tableName: PROPERTY_VALUE,
  transformer: transformPropertyValueRecord,
  isDeleted,
};

export class PropertiesHandler extends ServerDataOperatorBase {
  /** With a `groupId`, the fields are the complete list of this group. Deleting a field also deletes its values. */
  async handlePropertyFields({
    fields,
    groupId,
    prepareRecordsOnly,
  }: HandlerArgs<'fields', Change<RawPropertyField>> & {groupId?: string}) {
    const {database} = this;
    const raws = recordsIn(fields, PROPERTY_FIELD);
    if (raws.length === 0 && !groupId) {
      logWarning('handlePropertyFields was called without any fields to sync or a groupId to prune');
      return [];
    }
    const ofThisGroup = groupId ? database.table(PROPERTY_FIELD).where({groupId}) : undefined;
    const changed = await prepareRecords(database, FIELDS, raws, ofThisGroup);
    const deleted = [...raws.filter(isDeleted), ...changed.filter((field) => field.pending === 'destroy')];
    const theirValues = database.table(PROPERTY_VALUE).where({fieldId: oneOf(deleted.map(({id}) => id))});
    const changes = collectModels(database, [changed, theirValues.fetch().then(prepareDeletes)]);
    return this.finish('handlePropertyFields', prepareRecordsOnly, changes);
  }

  /** With a `targetId`, the values are the complete list of this target, whatever groups they belong to. */
  async handlePropertyValues({
    values,
    targetId,
    prepareRecordsOnly,
  }: HandlerArgs<'values', Change<RawPropertyValue>> & {targetId?: string}) {
    const {database} = this;
    const raws = recordsIn(values, PROPERTY_VALUE);
    if (raws.length === 0 && !targetId) {
      logWarning('handlePropertyValues was called without any values to sync or a targetId to prune');
      return [];
    }
    const ofThisTarget = targetId ? database.table(PROPERTY_VALUE).where({targetId}) : undefined;
    return this.finish(
      'handlePropertyValues',
      prepareRecordsOnly,
      prepareRecords(database, VALUES, raws, ofThisTarget),
    );
  }
}

function isDeleted(raw: {delete_at: number}): boolean {
  return raw.delete_at !== 0;
}

function transformPropertyFieldRecord(row: Editable<PropertyFieldModel>, field: Change<RawPropertyField>) {
  setGiven(row, {
    ...commonColumns(field),
    name: field.name,
    type: field.type,
    objectType: field.object_type,
    protected: field.protected,
  });
  row.attrs = field.attrs ?? null;
  row.permissionField = asText(field.permission_field) || null;
  row.permissionValues = field.permission_values;
  row.permissionOptions = field.permission_options;
}

function transformPropertyValueRecord(row: Editable<PropertyValueModel>, value: Change<RawPropertyValue>) {
  setGiven(row, {...commonColumns(value), fieldId: value.field_id});
  row.value = value.value;
}

function commonColumns(raw: Change<RawPropertyField | RawPropertyValue>) {
  return {
    groupId: raw.group_id,
    targetId: raw.target_id,
    targetType: raw.target_type,
    createAt: raw.create_at,
    updateAt: raw.update_at,
    deleteAt: raw.delete_at,
    createdBy: raw.created_by,
    updatedBy: raw.updated_by,
  };
}
