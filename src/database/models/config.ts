import {QX_TABLES} from '@/constants/database';
import {string, tableSchema} from '@/database/records/columns';
import {model} from '@/database/records/model';

const {CONFIG} = QX_TABLES.SERVER;

const ConfigSchema = tableSchema(CONFIG, {
  value: string,
});

/** One setting of the server, as the text that it sent. The id is the setting's name. */
export class ConfigModel extends model(ConfigSchema) {
  static staysInMemory = true;
}

declare module '@/database/records/tables' {
  interface Tables {
    [CONFIG]: ConfigModel;
  }
}
