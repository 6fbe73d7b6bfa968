import {signedInServer} from '@test/signed_in_server';

import {storeConfig} from '@/actions/local/config';
import {HEADER_X_TAVRINELLE_SESSION_ATTRIBUTES} from '@/constants/headers';
import {testDevice} from '@/platform/testing';

import {SessionAttributesManager} from '.';

const field = (name: string) => ({name, type: 'text', ttl_seconds: 60, grace_period_seconds: 0});

test('requests carry what the manifest asks for, while the server has the feature on', async () => {
  const {server, serverUrl, client} = await signedInServer({config: {FeatureFlagSessionAttributes: 'true'}});
  async function sentAfterRefresh() {
    await SessionAttributesManager.refreshManifest(serverUrl);
    await client.getMe();
    return server.received.at(-1)?.headers[HEADER_X_TAVRINELLE_SESSION_ATTRIBUTES.toLowerCase()];
  }
  server.state.sessionAttributes.push(field('jailbreak_detected'), field('ssid'));
  testDevice.gates.setRooted(true);

  expect(await sentAfterRefresh()).toBe('{"jailbreak_detected":"true"}');

  server.answerWith(403, /manifest/);
  expect(await sentAfterRefresh()).toBe('{"jailbreak_detected":"true"}');

  await storeConfig(serverUrl, {FeatureFlagSessionAttributes: 'false'});
  expect(await sentAfterRefresh()).toBeUndefined();
});
