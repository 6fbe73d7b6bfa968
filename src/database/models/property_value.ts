import {QX_TABLES} from '@/constants/database';
import {json, number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';
import {safeParseJSON} from '@/utils/json';

const {PROPERTY_FIELD, PROPERTY_VALUE} = QX_TABLES.SERVER;

const PropertyValueSchema = tableSchema(PROPERTY_VALUE, {
  fieldId: string.indexed,
  /** A channel's id, or "system". */
  targetId: string.indexed,
  targetType: string,
  groupId: string,
  value: json(safeParseJSON),
  createAt: number,
  updateAt: number,
  deleteAt: number,
  createdBy: string,
  updatedBy: string,
});

/** The value of a property field on one object. */
export class PropertyValueModel extends model(PropertyValueSchema) {
  static associations = {[PROPERTY_FIELD]: belongsTo('fieldId')};

  get field() {
    return this.related(PROPERTY_FIELD);
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [PROPERTY_VALUE]: PropertyValueModel;
  }
}
