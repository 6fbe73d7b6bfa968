import {eventually} from '@test/eventually';

import {signedInPhone} from './kit';

test('a call behind a locked screen hears the server again after a gap, and ends if it gets no sound', async () => {
  const {server, phone} = await signedInPhone();
  await phone.press('channel_list.channel_item.channel');
  await phone.enter('channel.post_draft.post.input', '/call start');
  await phone.press('channel.post_draft.send.button');
  const sessions = () => Object.keys(server.state.calls.get('channel')?.sessions ?? {});
  await eventually(() => expect(sessions()).toHaveLength(1));

  phone.app.leave();
  server.dropSockets();
  server.as('other').post('channel', 'Can you hear us?');
  const heard = async () => JSON.stringify(await phone.call('messages', 'channel'));
  await eventually(async () => expect(await heard()).toContain('Can you hear us?'), {pauseMs: 100, times: 100});
  await eventually(() => expect(sessions()).toEqual([]), {pauseMs: 100, times: 200});
});

test('a user who left the app before the call had begun is heard behind other apps after the next visit', async () => {
  const {phone} = await signedInPhone();
  await phone.press('channel_list.channel_item.channel');
  await phone.enter('channel.post_draft.post.input', '/call start');
  await phone.press('channel.post_draft.send.button');
  phone.app.leave();
  await eventually(() => expect(phone.app.isHeard()).toBe(false));
  phone.app.comeBack();
  await eventually(() => expect(phone.app.isHeard()).toBe(true));
});
