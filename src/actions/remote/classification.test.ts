import {aPropertyField, aPropertyValue} from '@test/fixtures';
import {storeConfig} from '@test/server_database';
import {signedInServer} from '@test/signed_in_server';
import {emissionsOf} from '@test/streams';

import {observeChannelClassificationBanner, observeClassificationBannerState} from '@/database/queries/classification';

import {fetchChannelClassificationValue, fetchClassificationBanner} from './classification';

const GROUP = 'access_control';
const SECRET = {id: 'secret', name: 'Secret', color: '#c00'};
const HIDDEN = {visible: false, levelName: '', color: ''};

async function classifiedServer({version = '11.10.0', actions = ['display_banner_top'], level = 'secret'} = {}) {
  const signedIn = await signedInServer({config: {Version: version, FeatureFlagClassificationMarkings: 'true'}});
  const {propertyFields, propertyValues} = signedIn.server.state;
  for (const id of ['system', 'channel']) {
    const attrs = {options: [SECRET], actions};
    propertyFields.set(GROUP, id, aPropertyField({id, name: 'classification', object_type: id, attrs}));
    propertyValues.set(GROUP, id, aPropertyValue({id, field_id: id, target_id: id, target_type: id, value: level}));
  }
  return signedIn;
}

test.each([
  {name: 'shows its level', given: {}, state: {visible: true, levelName: 'Secret', color: '#c00'}},
  {name: 'shows it without the search too', given: {version: '11.9.0'}, state: {visible: true}},
  {name: 'shows none unless asked to', given: {actions: []}, state: HIDDEN},
  {name: 'shows no unknown level', given: {level: 'gone'}, state: HIDDEN},
])('a server $name', async ({given, state}) => {
  const {serverUrl, database} = await classifiedServer(given);
  const states = await emissionsOf(observeClassificationBannerState(database));
  expect(await fetchClassificationBanner(serverUrl)).toEqual({});
  expect(states.at(-1)).toMatchObject(state);
});

test('a fetch is repeated only after a failure or by force, and cleans up once markings are off', async () => {
  const {serverUrl, database, server} = await classifiedServer();
  const states = await emissionsOf(observeClassificationBannerState(database));
  server.answerWith(403, '/values', {times: 1});
  expect(await fetchClassificationBanner(serverUrl)).toHaveProperty('error');
  await fetchClassificationBanner(serverUrl);
  await fetchClassificationBanner(serverUrl);
  expect(server.requests).toHaveLength(4);

  await storeConfig(database, {FeatureFlagClassificationMarkings: 'false'});
  await fetchClassificationBanner(serverUrl, {force: true});
  expect(states.map(({visible}) => visible)).toEqual([false, true, false]);
});

test("a channel's level is found among its other values", async () => {
  const {serverUrl, database, operator} = await classifiedServer();
  await fetchChannelClassificationValue(serverUrl, 'channel');
  const level = aPropertyValue({id: 'level', field_id: 'channel', target_id: 'channel', value: 'secret'});
  const values = [aPropertyValue({target_id: 'channel', value: 'Projects'}), level];
  await operator.handlePropertyValues({values, targetId: 'channel', prepareRecordsOnly: false});
  expect(await emissionsOf(observeChannelClassificationBanner(database, 'channel'))).toEqual([
    {hasClassification: true, classificationBanner: {enabled: true, text: '**Secret**', background_color: '#c00'}},
  ]);
});

test('a level that no field lists has the fields fetched once', async () => {
  const {serverUrl, server} = await classifiedServer({level: 'gone'});
  await fetchChannelClassificationValue(serverUrl, 'channel');
  await fetchChannelClassificationValue(serverUrl, 'channel');
  expect(server.requests.filter((request) => request.includes('/fields'))).toHaveLength(1);
});
