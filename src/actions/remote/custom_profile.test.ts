import {aPropertyField} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {orThrow} from '@/actions/frame';
import {queryCustomProfileAttributesByUserId, queryCustomProfileFields} from '@/database/queries/custom_profile';
import {convertToAttributesMap} from '@/utils/custom_profile';

import {fetchCustomProfileAttributes, updateCustomProfileAttributes} from './custom_profile';

async function serverWithFields() {
  const signedIn = await signedInServer();
  const {profileFields, profileValues} = signedIn.server.state;
  Object.entries({desk: 'text', food: 'multiselect', phone: 'text'}).forEach(([id, type]) =>
    profileFields.save({...aPropertyField({id, type}), attrs: {}}),
  );
  profileValues.set('user', {desk: 0, food: ['a', 'b']});
  const storedValues = async () =>
    (await queryCustomProfileAttributesByUserId(signedIn.database, 'user').fetch()).map(({value}) => value);
  return {...signedIn, storedValues};
}

test.each([
  {filterEmpty: false, values: ['0', '["a","b"]', '']},
  {filterEmpty: true, values: ['0', '["a","b"]']},
])('with filterEmpty $filterEmpty the values are $values', async ({filterEmpty, values}) => {
  const {serverUrl, storedValues} = await serverWithFields();
  const {attributes} = orThrow(await fetchCustomProfileAttributes(serverUrl, 'user', {filterEmpty}));
  expect([...attributes.values()].map(({value}) => value)).toEqual(values);
  expect(await storedValues()).toEqual(values);
});

test('an emptied value and a removed field do not stay behind', async () => {
  const {serverUrl, database, server, storedValues} = await serverWithFields();
  await fetchCustomProfileAttributes(serverUrl, 'user', {filterEmpty: true});
  server.state.profileValues.set('user', {});
  server.state.profileFields.delete('food');
  await fetchCustomProfileAttributes(serverUrl, 'user', {filterEmpty: true});
  expect(await storedValues()).toEqual([]);
  expect(await queryCustomProfileFields(database).fetchIds()).toEqual(['desk']);
});

test.each([
  {code: 200, onServer: ['c'], stored: '["c"]'},
  {code: 403, onServer: ['a', 'b'], stored: '["a","b"]'},
])('a choice is sent as a list, and after an answer $code $stored is stored', async ({code, onServer, stored}) => {
  const {serverUrl, server, storedValues} = await serverWithFields();
  await fetchCustomProfileAttributes(serverUrl, 'user', {filterEmpty: true});
  server.answerWith(code);
  const changes = convertToAttributesMap([{id: 'food', name: 'Food', type: 'multiselect', value: '["c"]'}]);
  await updateCustomProfileAttributes(serverUrl, 'user', changes);
  expect(server.state.profileValues.get('user')?.food).toEqual(onServer);
  expect(await storedValues()).toEqual(['0', stored]);
});
