import {QX_TABLES} from '@/constants/database';
import type {InfoModel} from '@/database/models/app/info';
import {logError, logInfo} from '@/utils/log';

import {eraseDatabase, serverDatabasePath} from './files';
import {openDatabases} from './open_databases';

/** No migration leads on from the server databases of earlier builds of this version. */
const FIRST_MIGRATABLE = {version: '2.0.0', build: 450};

/** Runs before the servers' databases open, and before the running version is recorded. */
export async function beforeUpgrade(serverUrls: readonly string[], version: string, build: string): Promise<void> {
  try {
    const last = await getLastInstalledVersion();
    const isUpgrade = last && (last.versionNumber !== version || last.buildNumber !== build);
    if (
      isUpgrade &&
      last.versionNumber === FIRST_MIGRATABLE.version &&
      parseInt(last.buildNumber, 10) < FIRST_MIGRATABLE.build
    ) {
      for (const serverUrl of serverUrls) {
        logInfo('Remove database before upgrading for', serverUrl);
        await eraseDatabase(serverDatabasePath(serverUrl));
      }
    }
  } catch (error) {
    logError('Error running the upgrade before build 450', error);
  }
}

/** The usual start finds its version recorded, and writes nothing. The app starts also when this fails. */
export async function recordVersion(version: string, build: string): Promise<void> {
  const last = await getLastInstalledVersion();
  if (last?.versionNumber !== version || last.buildNumber !== build) {
    const info = [{build_number: build, created_at: Date.now(), version_number: version}];
    const recording = openDatabases.app?.operator.handleInfo({info, prepareRecordsOnly: false});
    await recording?.catch((error: unknown) => logError('The version could not be recorded', error));
  }
}

async function getLastInstalledVersion(): Promise<InfoModel | undefined> {
  return openDatabases.app?.database
    .table(QX_TABLES.APP.INFO)
    .sortBy('createdAt', 'desc')
    .fetchFirst()
    .catch(() => undefined);
}
