import {hearEvents} from '@test/events';
import {aPropertyField, aPropertyValue} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

test('a deleted field takes its values along', async () => {
  const {database, server} = await signedInServer();
  await hearEvents(server, () => {
    for (const id of ['kept', 'deleted']) {
      server.emit('property_field_created', {property_field: JSON.stringify(aPropertyField({id}))});
      server.emit('property_values_updated', {values: JSON.stringify([aPropertyValue({id, field_id: id})])});
    }
    server.emit('property_values_updated', {values: '[broken'});
    server.emit('property_field_deleted', {field_id: 'deleted'});
  });
  expect(await database.table('PropertyField').fetchIds()).toEqual(['kept']);
  expect(await database.table('PropertyValue').fetchIds()).toEqual(['kept']);
});
