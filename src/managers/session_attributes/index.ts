import {fetchSessionAttributesManifest} from '@/actions/remote/session_attributes';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getConfigBooleanValue} from '@/database/queries/config';
import {isDeviceRooted} from '@/managers/security/device_checks';
import {device} from '@/platform/device';
import {type SessionAttributeField, sessionAttributes} from '@/platform/http';
import {appInfo, pageOrigin} from '@/platform/runtime';
import {logDebug} from '@/utils/log';

/** Tells the HTTP layer which facts about the device each server wants with its requests. Nothing here throws. */
class SessionAttributesManagerSingleton {
  async syncStaticValues(): Promise<void> {
    sessionAttributes.setSessionAttributesStableValues(await collectStaticValues());
  }

  /** Fetches the manifest. If that fails, the one that was fetched before stays in use. */
  async refreshManifest(serverUrl: string): Promise<void> {
    try {
      await this.syncStaticValues();
      const {database} = getServerDatabaseAndOperator(serverUrl);
      if (!(await getConfigBooleanValue(database, 'FeatureFlagSessionAttributes'))) {
        this.removeServer(serverUrl);
        return;
      }
      sessionAttributes.setSessionAttributesEnabled(serverUrl, true);
      const result = await fetchSessionAttributesManifest(serverUrl);
      if (!('error' in result)) {
        sessionAttributes.setSessionAttributesManifest(serverUrl, result.manifest);
      }
    } catch (error) {
      logDebug('[SessionAttributesManager.refreshManifest]', error);
      this.removeServer(serverUrl);
    }
  }

  upsertManifestField(serverUrl: string, field: SessionAttributeField): void {
    sessionAttributes.upsertSessionAttributesField(serverUrl, field);
  }

  removeManifestField(serverUrl: string, name: string): void {
    sessionAttributes.removeSessionAttributesField(serverUrl, name);
  }

  removeServer(serverUrl: string): void {
    sessionAttributes.removeSessionAttributesServer(serverUrl);
  }
}

export const SessionAttributesManager = new SessionAttributesManagerSingleton();

async function collectStaticValues(): Promise<Record<string, string>> {
  const {version, build} = appInfo;
  const ofApp = {
    client_version: version && build ? `${version}+${build}` : (version ?? ''),
    client_device_id: device.id,
  };
  if (pageOrigin) {
    // A page cannot look into the device, and a server may decide by these values whom it lets in.
    return ofApp;
  }
  return {
    ...ofApp,
    jailbreak_detected: String(await isDeviceRooted()),
    os_version: device.osVersion ?? '',
    os_platform: device.platform,
  };
}
