import {TACTORA_TABLES} from '@/constants/database';
import {number, string, tableSchema} from '@/database/records/columns';
import {model} from '@/database/records/model';

const {TACTORA_RUN_ATTRIBUTE} = TACTORA_TABLES;

const TactoraRunAttributeSchema = tableSchema(TACTORA_RUN_ATTRIBUTE, {
  groupId: string,
  name: string,
  type: string,
  /** The run's id. */
  targetId: string,
  targetType: string,
  createAt: number,
  updateAt: number,
  deleteAt: number,
  /** JSON text, which the reader parses. */
  attrs: string.optional,
});

/** An attribute that a run defines. */
export class TactoraRunPropertyFieldModel extends model(TactoraRunAttributeSchema) {}

declare module '@/database/records/tables' {
  interface Tables {
    [TACTORA_RUN_ATTRIBUTE]: TactoraRunPropertyFieldModel;
  }
}
