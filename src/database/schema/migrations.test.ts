import {checkMigrations, SCHEMAS} from '@test/database_checks/schemas';

import {IN_MEMORY, openDriver} from '@/platform/sqlite';

test.each(SCHEMAS)('from every earlier version, the $name migrations lead to the layout of a new database', (schema) =>
  checkMigrations(schema, () => openDriver(IN_MEMORY)),
);
