import {QX_TABLES} from '@/constants/database';
import {GlobalModel} from '@/database/models/app/global';
import {InfoModel} from '@/database/models/app/info';
import {ServersModel} from '@/database/models/app/servers';
import {string} from '@/database/records/columns';
import type {Migration} from '@/database/records/open';

const appModels = [InfoModel, GlobalModel, ServersModel];

/** A change to any table needs a new version, and a migration to it. */
export const appSchema = {version: 2, models: appModels};

export const appMigrations: Migration[] = [
  {version: 2, steps: [{addColumns: {table: QX_TABLES.APP.SERVERS, columns: {persistenceFlag: string}}}]},
];
