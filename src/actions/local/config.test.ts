import {listenTo} from '@test/listening';
import {signedInServer} from '@test/signed_in_server';

import {fetchConfigAndLicense} from '@/actions/remote/config';
import {GLOBAL_IDENTIFIERS} from '@/constants/database';
import {removeServerCredentials} from '@/database/credentials';
import {getConfig} from '@/database/queries/config';
import {queryGlobalValue} from '@/database/queries/global';
import {getLicense} from '@/database/queries/system';

import {storeConfig} from './config';

test('only changes of configuration and licence are stored and announced', async () => {
  const {server, serverUrl, database} = await signedInServer({config: {Obsolete: 'true'}});
  const heard: string[] = [];
  for (const name of ['CONFIG_CHANGED', 'LICENSE_CHANGED'] as const) {
    listenTo(name, () => heard.push(name));
  }
  await fetchConfigAndLicense(serverUrl);
  delete server.state.config.Obsolete;
  server.state.config.SiteName = 'Renamed';
  server.state.license.Company = 'Another';
  await fetchConfigAndLicense(serverUrl, {fetchOnly: true});
  expect(heard).toEqual([]);

  await fetchConfigAndLicense(serverUrl);
  expect(heard).toEqual(['LICENSE_CHANGED', 'CONFIG_CHANGED']);
  expect(await getConfig(database)).toEqual(server.state.config);
  expect(await getLicense(database)).toEqual(server.state.license);
});

test('an answer that comes after the logout is not stored', async () => {
  const {server, serverUrl, database} = await signedInServer();
  server.state.config.SiteName = 'Renamed';
  await removeServerCredentials(serverUrl);
  await fetchConfigAndLicense(serverUrl);
  expect((await getConfig(database)).SiteName).toBe('Tavrinelle');
});

test('the signing key is on the device just while the server keeps nothing else there', async () => {
  const {serverUrl} = await signedInServer();
  const inMemory = {MobileEphemeralModeEnabled: 'true', MobileEphemeralModeAutoCacheCleanupDays: '0'};
  for (const [config, key] of [
    [{AsymmetricSigningPublicKey: 'first'}, undefined],
    [{...inMemory, AsymmetricSigningPublicKey: 'first'}, 'first'],
    [{...inMemory, AsymmetricSigningPublicKey: 'second'}, 'second'],
    [inMemory, undefined],
    [{...inMemory, AsymmetricSigningPublicKey: 'third'}, 'third'],
    [{AsymmetricSigningPublicKey: 'third'}, undefined],
  ] as const) {
    await storeConfig(serverUrl, config);
    expect((await queryGlobalValue(GLOBAL_IDENTIFIERS.PUSH_SIGNING_KEY + serverUrl)?.fetchFirst())?.value).toBe(key);
  }
});
