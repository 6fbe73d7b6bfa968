import {QX_TABLES} from '@/constants/database';
import {string, tableSchema} from '@/database/records/columns';
import {model} from '@/database/records/model';

const {CUSTOM_EMOJI} = QX_TABLES.SERVER;

const CustomEmojiSchema = tableSchema(CUSTOM_EMOJI, {
  name: string.indexed,
});

/** An emoji of the server's own; one row for each name. */
export class CustomEmojiModel extends model(CustomEmojiSchema) {}

declare module '@/database/records/tables' {
  interface Tables {
    [CUSTOM_EMOJI]: CustomEmojiModel;
  }
}
