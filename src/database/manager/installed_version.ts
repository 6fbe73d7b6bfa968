import {QX_TABLES} from '@/constants/database';
import {logError} from '@/utils/log';

import {openDatabases} from './open_databases';

/** Records each version that runs on this device. Nothing is written while the version stays the same. */
export async function recordInstalledVersion(version: string, build: string): Promise<void> {
  const app = openDatabases.appDatabase;
  try {
    const last = await app?.database.table(QX_TABLES.APP.INFO).sortBy('createdAt', 'desc').fetchFirst();
    if (last?.versionNumber !== version || last.buildNumber !== build) {
      const info = [{build_number: build, created_at: Date.now(), version_number: version}];
      await app?.operator.handleInfo({info, prepareRecordsOnly: false});
    }
  } catch (error) {
    logError('The version could not be recorded', error);
  }
}
