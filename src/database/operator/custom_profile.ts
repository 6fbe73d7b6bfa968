import {QX_TABLES} from '@/constants/database';
import type {CustomProfileAttributeModel} from '@/database/models/custom_profile_attribute';
import type {CustomProfileFieldModel} from '@/database/models/custom_profile_field';
import type {Editable} from '@/database/records/model';
import type {RawCustomProfileField} from '@/types/custom_profile';

import type {HandlerArgs} from './base';
import {asText} from './input';
import {ServerDataOperatorBase} from './server_base';

const {CUSTOM_PROFILE_ATTRIBUTE, CUSTOM_PROFILE_FIELD} = QX_TABLES.SERVER;

/** What one user has entered in one field. A list is stored as its JSON text. */
type CustomProfileAttribute = {id: string; field_id: string; user_id: string; value: string | string[]};

export class CustomProfileHandler extends ServerDataOperatorBase {
  /** A deleted field keeps its row, with the time of the deletion. Readers leave it out. */
  handleCustomProfileFields({fields, prepareRecordsOnly}: HandlerArgs<'fields', RawCustomProfileField>) {
    return this.handleRecords('handleCustomProfileFields', {fields}, prepareRecordsOnly, {
      tableName: CUSTOM_PROFILE_FIELD,
      transformer: transformCustomProfileFieldRecord,
    });
  }

  handleCustomProfileAttributes({attributes, prepareRecordsOnly}: HandlerArgs<'attributes', CustomProfileAttribute>) {
    return this.handleRecords('handleCustomProfileAttributes', {attributes}, prepareRecordsOnly, {
      tableName: CUSTOM_PROFILE_ATTRIBUTE,
      transformer: transformCustomProfileAttributeRecord,
    });
  }
}

function transformCustomProfileFieldRecord(row: Editable<CustomProfileFieldModel>, field: RawCustomProfileField) {
  row.groupId = field.group_id;
  row.name = field.name;
  row.type = field.type;
  row.targetId = field.target_id;
  row.targetType = field.target_type;
  row.createAt = field.create_at;
  row.updateAt = field.update_at;
  row.deleteAt = field.delete_at ?? 0;
  row.attrs = field.attrs ?? null;
}

function transformCustomProfileAttributeRecord(
  row: Editable<CustomProfileAttributeModel>,
  attribute: CustomProfileAttribute,
) {
  row.fieldId = attribute.field_id;
  row.userId = attribute.user_id;
  row.value = asText(attribute.value);
}
