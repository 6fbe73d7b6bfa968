import {TACTORA_TABLES} from '@/constants/database';
import {number, string, tableSchema} from '@/database/records/columns';
import {model} from '@/database/records/model';

const {TACTORA_RUN_ATTRIBUTE_VALUE} = TACTORA_TABLES;

const TactoraRunAttributeValueSchema = tableSchema(TACTORA_RUN_ATTRIBUTE_VALUE, {
  attributeId: string.indexed,
  runId: string.indexed,
  /** A list is kept as its JSON text. */
  value: string,
  updateAt: number,
});

/** The value of one attribute on one run. */
export class TactoraRunPropertyValueModel extends model(TactoraRunAttributeValueSchema) {}

declare module '@/database/records/tables' {
  interface Tables {
    [TACTORA_RUN_ATTRIBUTE_VALUE]: TactoraRunPropertyValueModel;
  }
}
