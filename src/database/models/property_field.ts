import {QX_TABLES} from '@/constants/database';
import {boolean, json, number, string, tableSchema} from '@/database/records/columns';
import {hasMany, model} from '@/database/records/model';
import {safeParseJSON} from '@/utils/json';

import {recordOrNull} from './sanitisers';

const {PROPERTY_FIELD, PROPERTY_VALUE} = QX_TABLES.SERVER;

const PropertyFieldSchema = tableSchema(PROPERTY_FIELD, {
  groupId: string,
  name: string,
  type: string,
  attrs: json(recordOrNull<Record<string, unknown>>).optional,
  objectType: string,
  targetId: string.indexed,
  targetType: string,
  protected: boolean,
  permissionField: string.optional,
  permissionValues: json(safeParseJSON).optional,
  permissionOptions: json(safeParseJSON).optional,
  createAt: number,
  updateAt: number.indexed,
  deleteAt: number,
  createdBy: string,
  updatedBy: string,
});

/** An attribute that the server defines for a kind of object, such as a channel's classification. */
export class PropertyFieldModel extends model(PropertyFieldSchema) {
  static associations = {[PROPERTY_VALUE]: hasMany('fieldId')};

  get propertyValues() {
    return this.related(PROPERTY_VALUE);
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [PROPERTY_FIELD]: PropertyFieldModel;
  }
}
