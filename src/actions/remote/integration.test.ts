import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {setTriggerId} from '@/actions/slots';

import {selectAttachmentMenuAction, submitInteractiveDialog} from './integration';

test('a dialog is submitted for the channel that it was asked for in, whichever the home shows', async () => {
  const {serverUrl, server} = await signedInServer({currentChannelId: 'town-square'});
  const place = {user_id: '', channel_id: 'channel', team_id: ''};
  const dialog = {callback_id: 'feedback', state: '', ...place, cancelled: false};
  expect(await submitInteractiveDialog(serverUrl, {...dialog, submission: {}})).toHaveProperty('data.errors.comment');
  expect(server.received[0].body).toMatchObject({channel_id: 'channel', team_id: 'team'});
});

test('only an answer with a trigger opens a dialog, also when the pressed message has gone meanwhile', async () => {
  const {serverUrl, database, server} = await signedInServer({posts: [aPost()]});
  const taken = jest.fn();
  setTriggerId.fill(taken);
  server.answerWith(200, 'POST', {body: {}});
  await selectAttachmentMenuAction(serverUrl, 'post', 'menu', 'blue');

  server.reset();
  const release = server.stall('POST', {times: 1});
  const pressed = selectAttachmentMenuAction(serverUrl, 'post', 'menu', 'blue');
  await server.waitForRequest('POST');
  await database.table('Post').where({id: 'post'}).destroyAllPermanently();
  release();
  await pressed;
  expect(taken.mock.calls).toEqual([[serverUrl, expect.stringMatching(/./), 'channel']]);
});
