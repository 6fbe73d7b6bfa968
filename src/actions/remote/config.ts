import {type ActionResult, type FetchOptions, orThrow, requestAction} from '@/actions/frame';
import {storeConfigAndLicense} from '@/actions/local/config';
import {applyPersistenceModeChange, reconcilePersistenceFlag} from '@/managers/ephemeral_mode/persistence';
import type {ClientConfig, ClientLicense} from '@/types/config';

export type ConfigAndLicense = {config: ClientConfig; license: ClientLicense};

/** With `fetchOnly` it also works before the user has signed in. */
export function fetchConfigAndLicense(
  serverUrl: string,
  {fetchOnly, groupLabel}: FetchOptions = {},
): Promise<ActionResult<ConfigAndLicense>> {
  return requestAction('fetchConfigAndLicense', serverUrl, async (client) => {
    const [config, license] = await Promise.all([
      client.getClientConfigOld(groupLabel),
      client.getClientLicenseOld(groupLabel),
    ]);
    if (!fetchOnly) {
      await storeConfigAndLicense(serverUrl, config, license);
      if (await reconcilePersistenceFlag(serverUrl, config)) {
        orThrow(await applyPersistenceModeChange(serverUrl));
      }
    }
    return {config, license};
  });
}
