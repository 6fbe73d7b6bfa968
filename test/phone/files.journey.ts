import {readFileSync} from 'node:fs';

import {eventually} from '@test/eventually';

import {signedInPhone} from './kit';
import {pathOf} from './other_apps';

const ATTACH = 'channel.post_draft.quick_actions.attachment_action';

test('a picked document and a photo, behind which the system ended the app, are uploaded, and a file opens elsewhere', async () => {
  const {server, phone} = await signedInPhone();
  await phone.press('channel_list.channel_item.channel');

  phone.otherApps.chooseDocument('báo cáo 1.txt', 'All is well');
  await phone.press(ATTACH);
  await phone.press('Attach a file');
  await phone.sees('báo cáo 1.txt');

  phone.otherApps.endsAppBehindCamera = true;
  await phone.press(ATTACH);
  await phone.press('Take a photo');
  await eventually(() => expect(phone.otherApps.hasPhoto()).toBe(true));
  phone.restart();
  await phone.press('channel_list.channel_item.channel');
  const uploaded = () => server.state.files.all().map(({bytes}) => bytes.toString());
  await eventually(() => expect(uploaded().sort()).toEqual(['A photo', 'All is well']));
  await phone.press('channel.post_draft.send.button');
  await eventually(() => expect(server.state.postsInChannel.of('channel')[0]?.file_ids).toHaveLength(2));

  const {id} = server.addFile('biên bản.txt', Buffer.from('We met'));
  server.addPost({channel_id: 'channel', user_id: 'other', file_ids: [id]});
  await phone.press(`${id}-file`);
  await eventually(() => expect(phone.otherApps.started).toHaveLength(1));
  const {data} = phone.otherApps.started[0].params;
  expect(readFileSync(pathOf(String(data)), 'utf8')).toBe('We met');
});

test('a photo is measured as it is sent, not as the camera has taken it', async () => {
  const {server, phone} = await signedInPhone();
  await phone.press('channel_list.channel_item.channel');
  await phone.press(ATTACH);
  await phone.press('Take a photo');
  await eventually(() => expect(server.state.files.all()).toHaveLength(1));
});

test.each([
  {name: "Lan's photo~.png", kept: {photos: ["Lan's photo~.png"], documents: []}},
  {name: 'plan.svg', kept: {photos: [], documents: ['A drawing']}},
])('$name is saved', async ({name, kept}) => {
  const {server, phone} = await signedInPhone();
  await phone.press('channel_list.channel_item.channel');
  const {id} = server.addFile(name, Buffer.from('A drawing'));
  server.addPost({channel_id: 'channel', user_id: 'other', file_ids: [id]});
  await phone.press(`${id}-file`);
  await phone.press('gallery.footer.download.button');
  await eventually(() => expect(phone.otherApps.kept).toEqual(kept));
});
