import {readdirSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';

import NodeDatabase from 'better-sqlite3';

import {signedInPhone, startServer, startServerWithQuestion} from './kit';

const FULL = 'Your device has no storage left: free some up, and the app goes on by itself.';

test.each([
  {name: "a server's database", isDamaged: (file: string) => file !== 'app.db'},
  {name: "the app's own database", isDamaged: (file: string) => file === 'app.db'},
  {name: 'all databases', isDamaged: () => true},
])('damage to $name does not leave the app blank at every start', async ({isDamaged}) => {
  const {phone} = await signedInPhone(await startServerWithQuestion());

  phone.restart({
    whileOff() {
      const folder = join(phone.home, 'files/databases');
      const files = readdirSync(folder).filter((file) => file.endsWith('.db') && isDamaged(file));
      expect(files).not.toHaveLength(0);
      files.forEach((file) => writeFileSync(join(folder, file), Buffer.alloc(100, 0xff), {flag: 'r+'}));
    },
  });

  await phone.press('channel_list.channel_item.channel');
  await phone.sees('Are you there?');
});

test('a full device is named as the reason why nothing is sent or loaded, and the text stays', async () => {
  const server = await startServer();
  const text = 'Are you there? '.repeat(1000);
  server.addPost({channel_id: 'town-square', user_id: server.user('alice').id, message: text});
  const {phone} = await signedInPhone(server);
  await phone.press('channel_list.channel_item.channel');
  await phone.enter('channel.post_draft.post.input', text);

  phone.app.fillStorage();
  await phone.press('channel.post_draft.send.button');
  await phone.sees(FULL);
  expect(server.state.postsInChannel.of('channel')).toEqual([]);
  expect(phone.screen()).toContain(text);

  phone.app.emit('hardwareBackPress', null);
  await phone.press('channel_list.channel_item.town-square');
  await phone.sees("Couldn't load this list");
  expect(phone.screen()).toContain(FULL);
});

test('a server whose database cannot be read leaves the other one usable', async () => {
  const {phone} = await signedInPhone(await startServerWithQuestion());
  const unreadable = await startServer();
  await phone.signIn(unreadable, 'alice');
  await phone.sees('channel_list.channel_item.channel');

  phone.restart({
    whileOff() {
      const folder = join(phone.home, 'files/databases');
      const name = Buffer.from(unreadable.url).toString('base64url');
      const file = readdirSync(folder).find((candidate) => candidate.startsWith(name) && candidate.endsWith('.db'));
      // A newer version of the app has left the database in a form that this one does not know.
      const database = new NodeDatabase(join(folder, String(file)));
      database.pragma('user_version = 1000000');
      database.close();
    },
  });

  await phone.press('channel_list.channel_item.channel');
  await phone.sees('Are you there?');
});
