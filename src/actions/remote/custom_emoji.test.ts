import {signedInServer} from '@test/signed_in_server';
import {filter, firstValueFrom} from 'rxjs';

import {queryAllCustomEmojis} from '@/database/queries/custom_emoji';
import {testDevice} from '@/platform/testing';

import {fetchCustomEmojiInBatch, fetchCustomEmojis, searchCustomEmojis} from './custom_emoji';
import {handleReconnect} from './sync/reconnect';

const withEmojis = () =>
  signedInServer({prepare: (server) => ['party_a', 'party_b', 'ship'].forEach((name) => server.addEmoji(name))});

test('a search tells all that it found, and stores and loads ahead what a page has not brought', async () => {
  const {serverUrl, database} = await withEmojis();
  await fetchCustomEmojis(serverUrl, 0, 1);
  testDevice.pictures.cached.clear();
  expect(await searchCustomEmojis(serverUrl, 'party')).toMatchObject({data: [{name: 'party_a'}, {name: 'party_b'}]});
  expect((await queryAllCustomEmojis(database).fetch()).map(({name}) => name)).toEqual(['party_a', 'party_b']);
  expect(testDevice.pictures.cached.size).toBe(1);
});

test('names met while drawing are asked for once each, and one that is no emoji not before the next synchronisation', async () => {
  const {serverUrl, database, server} = await withEmojis();
  ['ship', 'nothing', 'ship'].forEach((name) => fetchCustomEmojiInBatch(serverUrl, name));
  const stored = queryAllCustomEmojis(database).observe();
  const [emoji] = await firstValueFrom(stored.pipe(filter((emojis) => emojis.length > 0)));
  expect([emoji.name, server.requests.length]).toEqual(['ship', 2]);

  ['nothing', 'party_a'].forEach((name) => fetchCustomEmojiInBatch(serverUrl, name));
  await firstValueFrom(stored.pipe(filter((emojis) => emojis.length > 1)));
  expect(server.requests.at(-1)).toContain('party_a');
  expect(server.requests).toHaveLength(3);

  server.addEmoji('nothing');
  expect(await handleReconnect(serverUrl)).toBeUndefined();
  fetchCustomEmojiInBatch(serverUrl, 'nothing');
  await firstValueFrom(stored.pipe(filter((emojis) => emojis.length > 2)));
});
