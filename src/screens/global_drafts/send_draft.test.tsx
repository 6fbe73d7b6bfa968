import {answerAlert} from '@test/alerts';
import {aFile} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer, type Situation} from '@test/signed_in_server';
import {act, fireEvent, screen, waitFor} from '@testing-library/react-native';

import {updateDraftBoRConfig, updateDraftMessage} from '@/actions/local/draft';
import {leaveChannel} from '@/actions/remote/channel_join';
import {updateScheduledPost} from '@/actions/remote/scheduled_post';
import {createScheduledPost} from '@/actions/remote/scheduled_post_create';
import {DAY} from '@/constants/durations';
import {getDraft} from '@/database/queries/draft';
import {queryScheduledPost} from '@/database/queries/scheduled_post';
import {getCurrentChannelId} from '@/database/queries/system';
import {DraftEditPostUploadManager} from '@/managers/draft_uploads';
import {SnackBarStore} from '@/managers/snack_bar';
import {files} from '@/platform/files';
import {getIntlShape} from '@/utils/intl';
import {isPresent} from '@/utils/type_tests';

import {SendDraft} from './send_draft';
import {deleteAfterAsking, openPlaceOf, type Unsent} from './unsent';

async function start(situation?: Situation) {
  const signedIn = await signedInServer(situation);
  async function send(post: Unsent | undefined) {
    renderInApp(<>{post && <SendDraft post={post} />}</>, signedIn);
    fireEvent.press(await screen.findByTestId('send_draft_button'));
    const question = await answerAlert('Send');
    await act(async () => {});
    return question;
  }
  const sent = () => signedIn.server.state.posts.all().filter(({message}) => message === 'unsent');
  return {...signedIn, send, sent};
}

test('a draft that is to burn goes out as such after a question that names its channel, and is removed', async () => {
  const {serverUrl, database, send, sent} = await start();
  await updateDraftMessage(serverUrl, 'channel', '', 'unsent');
  const burning = {enabled: true, borDurationSeconds: 600, borMaximumTimeToLiveSeconds: 900};
  await updateDraftBoRConfig(serverUrl, 'channel', '', burning);
  const {message} = await send(await getDraft(database, 'channel'));

  expect(message).toContain('to Channel now');
  await waitFor(() => expect(sent()).toMatchObject([{type: 'burn_on_read'}]));
  expect(await getDraft(database, 'channel')).toBeUndefined();
});

test.each([
  {name: 'whose thread is gone', channelId: 'channel', rootId: 'gone', reason: 'Someone delete the message'},
  {name: 'whose channel is gone', channelId: 'gone', rootId: '', reason: 'an archived channel'},
  {name: 'in a read-only channel', channelId: 'town-square', rootId: '', reason: 'a read-only channel'},
])('a draft $name is refused, and stays', async ({channelId, rootId, reason}) => {
  const {serverUrl, database, send, sent} = await start({config: {ExperimentalTownSquareIsReadOnly: 'true'}});
  await updateDraftMessage(serverUrl, channelId, rootId, 'unsent');
  await send(await getDraft(database, channelId, rootId));

  expect(JSON.stringify(await answerAlert('Cancel'))).toContain(reason);
  expect(await getDraft(database, channelId, rootId)).toBeDefined();
  expect(sent()).toEqual([]);
});

test('a draft and a scheduled post are deleted only when the user says so', async () => {
  const {serverUrl, database} = await start();
  await updateDraftMessage(serverUrl, 'channel', '', 'unsent');
  await createScheduledPost(serverUrl, {channel_id: 'channel', message: 'later', scheduled_at: Date.now() + DAY});
  const unsent = async () =>
    [await getDraft(database, 'channel'), ...(await queryScheduledPost(database, 'channel').fetch())].filter(isPresent);
  for (const [answer, left] of [
    ['Cancel', 2],
    ['Delete', 0],
  ] as const) {
    for (const post of await unsent()) {
      await Promise.all([deleteAfterAsking(getIntlShape(), serverUrl, post), answerAlert(answer)]);
    }
    expect(await unsent()).toHaveLength(left);
  }
});

test('a scheduled post is not sent into a channel that the user has left, but opens that', async () => {
  const {serverUrl, database, send} = await start();
  await createScheduledPost(serverUrl, {channel_id: 'channel', message: 'later', scheduled_at: Date.now() + DAY});
  await leaveChannel(serverUrl, 'channel');
  const [post] = await queryScheduledPost(database, 'channel').fetch();
  await send(post);
  expect(JSON.stringify(await answerAlert('Cancel'))).toContain('do not have permission');
  expect(await queryScheduledPost(database, 'channel').fetchCount()).toBe(1);

  await openPlaceOf(getIntlShape(), {serverUrl, database}, post);
  expect(await getCurrentChannelId(database)).toBe('channel');
});

test('a scheduled post goes out early only once the server will not send it as well, and still burns after a move', async () => {
  const {serverUrl, database, server, send, sent} = await start();
  const fields = {channel_id: 'channel', message: 'unsent', type: 'burn_on_read', scheduled_at: Date.now() + DAY};
  await createScheduledPost(serverUrl, fields);
  const [post] = await queryScheduledPost(database, 'channel').fetch();
  await updateScheduledPost(serverUrl, post, Date.now() + 2 * DAY);
  server.answerWith(403, /^DELETE/, {times: 1});
  await send(post);
  await waitFor(() => expect(SnackBarStore.get()).toMatchObject({barType: 'ACTION_FAILED'}));
  expect(sent()).toEqual([]);
  expect(await queryScheduledPost(database, 'channel').fetch()).toMatchObject([{errorCode: ''}]);

  server.loseAnswer(/^DELETE/, {times: 1});
  await send(post);
  await waitFor(() => expect(sent()).toMatchObject([{type: 'burn_on_read'}]));
  expect(await queryScheduledPost(database, 'channel').fetchCount()).toBe(0);
});

test('a scheduled post goes out early while a file for the next message is uploaded', async () => {
  const {serverUrl, database, server, send, sent} = await start();
  await createScheduledPost(serverUrl, {channel_id: 'channel', message: 'unsent', scheduled_at: Date.now() + DAY});
  server.stall('POST /api/v4/files');
  await files.writeText('/documents/next.txt', 'next');
  const file = {...aFile({id: undefined, clientId: 'next'}), localPath: '/documents/next.txt'};
  DraftEditPostUploadManager.prepareUpload(serverUrl, file, 'channel', '');
  await send(await queryScheduledPost(database, 'channel').fetchFirst());
  await waitFor(() => expect(sent()).toHaveLength(1));
});

test('a scheduled post mentions the same user when it is sent early, though another has that name', async () => {
  const {serverUrl, database, server, send} = await start({
    prepare: (chat) => {
      chat.addUser({id: 'anna', username: 'anna'});
      chat.addUser({id: 'second', username: 'second', first_name: 'anna'});
    },
  });
  await createScheduledPost(serverUrl, {channel_id: 'channel', message: '@anna', scheduled_at: Date.now() + DAY});
  await send(await queryScheduledPost(database, 'channel').fetchFirst());
  await waitFor(() => expect(server.state.posts.all()).toMatchObject([{message: '@anna'}]));
});
