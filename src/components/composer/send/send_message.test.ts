import {answerAlert} from '@test/alerts';
import {stopClock} from '@test/clock';
import {eventually} from '@test/eventually';
import {aFile, aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';
import {firstValueFrom} from 'rxjs';

import {updateDraftMessage, updateDraftPriority} from '@/actions/local/draft';
import {changeText, type UnsentMessage, withText} from '@/actions/local/draft_text';
import {restoreCommands} from '@/actions/remote/command';
import {fetchScheduledPosts} from '@/actions/remote/scheduled_post';
import {createScheduledPost} from '@/actions/remote/scheduled_post_create';
import {DAY, SECOND} from '@/constants/durations';
import {getDraft} from '@/database/queries/draft';
import {queryScheduledPost} from '@/database/queries/scheduled_post';
import {getClaimedScheduledPosts, getRunningCommands} from '@/database/queries/system';
import {control as disk} from '@/platform/sqlite/driver.sim';
import type {FileInfo} from '@/types/file';
import {getIntlShape} from '@/utils/intl';
import {forgetServer} from '@/utils/server_memory';

import {sendMessage} from './send_message';
import {observeSendSettings} from './settings';

const UPLOADED = aFile({post_id: ''});
const LOST = aFile({id: '', name: 'lost.txt', failed: true});
const ASKED_ABOUT = {enableConfirmNotificationsToChannel: true, useChannelMentions: true};

/** Alice prepares to send a draft or a scheduled post, whose files may be on the server or lost on the way. */
async function prepare(
  text: string,
  {
    files = [],
    isScheduled = false,
    membersCount = 50,
  }: {files?: FileInfo[]; isScheduled?: boolean; membersCount?: number},
) {
  const app = await signedInServer();
  const {serverUrl, database, server} = app;
  server.state.files.save({id: 'file', info: {...UPLOADED, id: 'file'}, bytes: Buffer.from(''), publicKey: ''});
  if (isScheduled) {
    await createScheduledPost(serverUrl, {channel_id: 'channel', message: text, scheduled_at: Date.now() + DAY});
  }
  const settings = {...(await firstValueFrom(observeSendSettings(database, 'channel'))), ...ASKED_ABOUT, membersCount};
  const place = {serverUrl, channelId: 'channel', rootId: ''};
  await updateDraftMessage(serverUrl, 'channel', '', isScheduled ? '' : text);
  const scheduledPost = await queryScheduledPost(database, 'channel').fetchFirst();
  const send = () =>
    sendMessage({
      place,
      draft: {message: text, files, metadata: null},
      settings,
      scheduledPost,
      intl: getIntlShape('en'),
      rootId: '',
      text,
      timezoneCount: 0,
    });
  return {...app, send};
}

test.each([
  {text: 'Lunch, @all?', refuse: 'Cancel', accept: 'Confirm', fileIds: undefined},
  {text: 'See these', files: [UPLOADED, LOST], refuse: 'No', accept: 'Yes', fileIds: ['file']},
])('"$text" goes out only after "$accept"', async ({text, files, refuse, accept, fileIds}) => {
  const {server, database, send} = await prepare(text, {files});
  await Promise.all([send(), answerAlert(refuse)]);
  expect((await getDraft(database, 'channel'))?.message).toBe(text);
  expect(server.requests).toEqual([]);

  await Promise.all([send(), answerAlert(accept)]);
  const sent = () => server.state.postsInChannel.of('channel').find(({message}) => message === text);
  await eventually(() => expect(sent()?.file_ids).toEqual(fileIds));
  await eventually(async () => expect(await getDraft(database, 'channel')).toBeUndefined());
});

test('"@all" is asked about also before the members of its channel were counted', async () => {
  const {server, send} = await prepare('Lunch, @all?', {membersCount: 0});
  Array.from({length: 5}, (_, number) => server.as(server.addUser({username: `u${number}`}).id).join('channel'));
  await Promise.all([send(), answerAlert('Cancel')]);
  expect(server.requests).not.toContain('POST /api/v4/posts');
});

test('a scheduled post that looks like a command goes out early as a message, with its files', async () => {
  const {server, send} = await prepare('/plan is attached', {files: [UPLOADED], isScheduled: true});
  await send();
  await eventually(() =>
    expect(server.state.postsInChannel.of('channel')).toMatchObject([
      {message: '/plan is attached', file_ids: ['file']},
    ]),
  );
});

test.each([0, 1, 2, 3, 4])(
  'a scheduled post whose sending ends after write %i waits in one place at the next start',
  async (writes) => {
    const {serverUrl, database, server, send} = await prepare('later', {isScheduled: true});
    server.drop(/POST .*posts$/);
    disk.setFull(true, {after: writes});
    // What the app would save only after a pause must not be saved: the app is closed before that.
    stopClock();
    await send();
    await jest.advanceTimersByTimeAsync(SECOND);
    forgetServer(serverUrl);
    disk.setFull(false);
    await fetchScheduledPosts(serverUrl, 'team');

    const scheduled = server.state.scheduledPosts.all().map(({message}) => message);
    const unsent = (await database.table('Post').fetch()).map(({message}) => message);
    const draft = (await getDraft(database, 'channel'))?.message;
    expect([...scheduled, ...unsent, draft].filter(Boolean)).toEqual(['later']);
    expect(await getClaimedScheduledPosts(database)).toEqual([]);
  },
);

test.each([
  {name: 'has worked', commands: ['/away'], back: []},
  {name: 'was refused', commands: ['/nonsense'], back: ['/nonsense']},
  {name: 'found no line', commands: ['/away'], fate: 'drop', back: ['/away']},
  {name: 'has no answer yet', commands: ['/away', '/dnd'], fate: 'stall', back: ['/away', '/dnd']},
] as const)('a command that $name takes no other text along, also after a restart', async ({commands, fate, back}) => {
  const {serverUrl, database, server} = await signedInServer({posts: [aPost()]});
  const settings = await firstValueFrom(observeSendSettings(database, 'channel'));
  const place = {serverUrl, channelId: 'channel', rootId: 'post'};
  const write = (text: string) => withText(place, (held) => changeText(held, () => ({text, picks: []})));
  const holds = (message: string) =>
    eventually(async () => {
      jest.advanceTimersByTime(500);
      expect(await getDraft(database, 'channel', 'post')).toMatchObject({
        message,
        metadata: {priority: {priority: 'urgent'}},
      });
    });
  if (fate) {
    server[fate]('/execute');
  }
  stopClock();
  for (const text of commands) {
    await write(text);
    const draft: UnsentMessage = {message: text, files: [], metadata: {priority: {priority: ''}}};
    await sendMessage({place, draft, settings, intl: getIntlShape('en'), rootId: 'post', text, timezoneCount: 0});
    await write('later');
    await server.waitForRequest(({body}) => JSON.stringify(body).includes(text));
  }
  await updateDraftPriority(serverUrl, 'channel', 'post', {priority: 'urgent'});
  await holds('later');
  if (back.length === 0) {
    await eventually(async () => expect(await getRunningCommands(database)).toEqual([]));
  }
  forgetServer(serverUrl);
  await restoreCommands(serverUrl);
  await holds('later');
  for (const text of back) {
    await write('');
    await holds(text);
  }
  await eventually(async () => expect(await getRunningCommands(database)).toEqual([]));
  expect(server.requests.filter((request) => request.endsWith('/execute'))).toHaveLength(commands.length);
});
