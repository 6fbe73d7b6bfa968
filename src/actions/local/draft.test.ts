import {eventually} from '@test/eventually';
import {aFile, aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {truncateCrtRelatedTables} from '@/actions/remote/sync/truncate';
import {prepareRepliesOfDeletedThreads} from '@/database/models/returned_drafts';
import {getDraft} from '@/database/queries/draft';
import {getCurrentChannelId} from '@/database/queries/system';
import {control as disk} from '@/platform/sqlite/driver.sim';
import {testDevice} from '@/platform/testing';

import {
  addFilesToDraft,
  moveDraftToThread,
  removeDraftFile,
  updateDraftBoRConfig,
  updateDraftFile,
  updateDraftMessage,
  updateDraftPriority,
} from './draft';
import {updateDraftMarkdownImageMetadata} from './draft_images';
import {
  addToDraft,
  changeText,
  removeDraft,
  type HeldText,
  markReplyOfDeletedThread,
  restoreDraft,
  saveText,
  withText,
} from './draft_text';
import {switchToGlobalDrafts} from './team_screen';

const borConfig = {enabled: true, borDurationSeconds: 1, borMaximumTimeToLiveSeconds: 2};

const type = (text: string) => (url: string) => updateDraftMessage(url, 'channel', '', text);
const attach = (clientId: string) => (url: string) => addFilesToDraft(url, 'channel', '', [aFile({clientId})]);
const detach = (clientId: string) => (url: string) => removeDraftFile(url, 'channel', '', clientId);
const upload = (clientId: string) => (url: string) => updateDraftFile(url, 'channel', '', aFile({clientId, id: 'up'}));
const urge = (url: string) => updateDraftPriority(url, 'channel', '', {priority: 'urgent'});

const askForAck = (url: string) => updateDraftPriority(url, 'channel', '', {priority: '', requested_ack: true});
const burn = (url: string) => updateDraftBoRConfig(url, 'channel', '', borConfig);
const calmDown = (url: string) => updateDraftPriority(url, 'channel', '', {priority: '', requested_ack: false});
const putOut = (url: string) => updateDraftBoRConfig(url, 'channel', '', {...borConfig, enabled: false});
const discard = (url: string) => removeDraft(url, 'channel');

test.each([
  {name: 'no text makes no draft', steps: [type('')]},
  {name: 'clearing the text removes it', steps: [type('a'), type('')]},
  {name: 'so does removing its only file', steps: [attach('1'), detach('1')]},
  {name: 'so does taking back what was chosen', steps: [urge, burn, calmDown, putOut]},
  {name: 'a save does not come after its removal', steps: [type('a'), discard]},
  {name: 'a late upload does not bring it back', steps: [attach('1'), discard, upload('1')]},
  {name: 'files keep it', steps: [type('a'), attach('1'), type('')], after: {message: '', files: [{clientId: '1'}]}},

  {
    name: 'an emptied field still asks for acknowledgements',
    steps: [type('a'), askForAck, type('')],
    after: {message: '', metadata: {priority: {requested_ack: true}}},
  },
  {
    name: 'a priority outlasts the only file',
    steps: [attach('1'), urge, detach('1')],
    after: {files: [], metadata: {priority: {priority: 'urgent'}}},
  },
  {name: 'text keeps it', steps: [attach('1'), type('a'), detach('1')], after: {message: 'a', files: []}},
  {
    name: 'an upload that ends at once finds its file',
    steps: [attach('1'), attach('2'), upload('1')],
    after: {files: [{clientId: '1', id: 'up'}, {clientId: '2'}]},
  },
  {name: 'a priority does not stop the burning', steps: [burn, urge], after: {metadata: {borConfig}}},
  {
    name: 'settings keep each other',
    steps: [urge, burn, type('a')],
    after: {message: 'a', type: 'burn_on_read', metadata: {priority: {priority: 'urgent'}, borConfig}},
  },
])('changes that nobody waits for: $name', async ({steps, after}) => {
  const {serverUrl, database} = await signedInServer();
  await Promise.all(steps.map((step) => step(serverUrl)));
  expect(await database.table('Draft').fetch()).toMatchObject(after ? [after] : []);
});

test('what was begun in a channel goes on in the thread that it has begun', async () => {
  const {serverUrl, database} = await signedInServer();
  await type('half a reply')(serverUrl);
  await moveDraftToThread({serverUrl, channelId: 'channel', rootId: ''}, 'root');
  expect((await getDraft(database, 'channel', 'root'))?.message).toBe('half a reply');
  expect(await getDraft(database, 'channel')).toBeUndefined();
});

test('a reply whose thread has gone with its channel, and comes back, can be replaced', async () => {
  const {serverUrl, database} = await signedInServer();
  await updateDraftMessage(serverUrl, 'channel', 'root', 'first');
  await truncateCrtRelatedTables(serverUrl);
  expect(await markReplyOfDeletedThread({serverUrl, channelId: 'channel', rootId: 'root'})).toBe(true);
  await updateDraftMessage(serverUrl, 'channel', 'root', 'second');
  expect((await getDraft(database, 'channel', 'root'))?.message).toBe('second');
});

test('the last letter of a reply whose thread is being deleted is saved once', async () => {
  const {serverUrl, database} = await signedInServer();
  const place = {serverUrl, channelId: 'channel', rootId: 'root'};
  const write = (held: HeldText, text: string) => changeText(held, () => ({text, picks: []}));
  await withText(place, (held) => write(held, 'repl'));
  await withText(place, async (held) => {
    await markReplyOfDeletedThread(place);
    write(held, 'reply');
    await Promise.all([saveText(held), saveText(held)]);
  });
  expect((await getDraft(database, 'channel', 'root'))?.message).toBe('reply');
});

test('what comes back into the draft of a deleted thread stands there once, after the unsent replies', async () => {
  const {serverUrl, database, operator} = await signedInServer();
  const place = {serverUrl, channelId: 'channel', rootId: 'root'};
  await updateDraftMessage(serverUrl, 'channel', 'root', 'later');
  await withText(place, async () => {
    const unsent = aPost({id: 'reply', root_id: 'root', pending_post_id: 'reply', message: 'reply'});
    await operator.handlePosts({actionType: '', posts: [unsent], prepareRecordsOnly: false});
    await operator.batchRecords(await prepareRepliesOfDeletedThreads(database, [{id: 'root'}]), 'test');
    await restoreDraft(place, {message: 'edited', files: [], metadata: null});
  });
  expect((await getDraft(database, 'channel', 'root'))?.message).toBe('reply\nedited\nlater');
});

test('a burning message that comes back from the schedule still burns, and its files can be removed', async () => {
  const {serverUrl, database} = await signedInServer();
  const place = {serverUrl, channelId: 'channel', rootId: ''};
  const files = ['a', 'b'].map((id) => aFile({id}));
  await restoreDraft(place, {message: 'secret', files, metadata: {borConfig}});
  // Another message comes back later.
  await restoreDraft(place, {message: 'open', files: [], metadata: {borConfig: {...borConfig, enabled: false}}});
  await removeDraftFile(serverUrl, 'channel', '', (await getDraft(database, 'channel'))?.files[1].clientId ?? '');
  expect(await getDraft(database, 'channel')).toMatchObject({
    message: 'open\nsecret',
    files: [{id: 'a'}],
    type: 'burn_on_read',
    metadata: {borConfig},
  });
});

test('what was typed for a channel or thread that showed too late follows its draft', async () => {
  const {serverUrl, database} = await signedInServer({posts: [aPost()]});
  await type('first')(serverUrl);
  for (const placeId of ['channel', 'post', 'a channel that was left']) {
    await addToDraft(serverUrl, placeId, 'second');
  }
  expect(await database.table('Draft').fetch()).toMatchObject([
    {channelId: 'channel', rootId: '', message: 'first\nsecond'},
    {channelId: 'channel', rootId: 'post', message: 'second'},
  ]);
});

test('a save that fails says so, and the next one works', async () => {
  const {serverUrl, database} = await signedInServer();
  disk.failNextWrite();
  expect(await type('a')(serverUrl)).toHaveProperty('error');
  await type('b')(serverUrl);
  await updateDraftMessage(serverUrl, 'channel', 'root', 'reply');
  expect((await getDraft(database, 'channel'))?.message).toBe('b');
});

test('once a full device has room again, each draft has its newest text', async () => {
  const {serverUrl, database} = await signedInServer();
  const save = (channelId: string, text: string) =>
    withText({serverUrl, channelId, rootId: ''}, (held) => changeText(held, () => ({text, picks: []})));
  disk.setFull(true);
  await save('channel', 'old');
  await save('town-square', 'unsaved');
  disk.setFull(false);
  await Promise.all([save('another', 'first'), save('channel', 'new')]);
  await eventually(async () => expect((await getDraft(database, 'town-square'))?.message).toBe('unsaved'));
  expect((await getDraft(database, 'channel'))?.message).toBe('new');
});

test('linked pictures are measured; one that cannot be loaded is left out', async () => {
  const [typed, named] = ['https://a.example/cat_(small)', 'https://a.example/dog.gif?size=2'];
  testDevice.pictures.sizes.set(typed, {width: 1, height: 2, mediaType: 'image/png'}).set(named, {width: 3, height: 4});
  const {serverUrl, database} = await signedInServer();
  const text = `![](${typed}) ![x](https://a.example/gone) ![y](${named})`;
  await type(text)(serverUrl);
  await updateDraftMarkdownImageMetadata({serverUrl, channelId: 'channel', rootId: ''}, text);
  expect((await getDraft(database, 'channel'))?.metadata?.images).toEqual({
    [typed]: {url: typed, width: 1, height: 2, format: 'png', frame_count: 1},
    [named]: {url: named, width: 3, height: 4, format: 'gif', frame_count: 1},
  });
});

test('the drafts screen takes the place of the current channel', async () => {
  const {serverUrl, database} = await signedInServer({currentChannelId: 'channel'});
  await switchToGlobalDrafts(serverUrl);
  expect(await getCurrentChannelId(database)).toBe('');
  expect((await database.table('TeamChannelHistory').find('team')).channelIds).toEqual(['global_drafts']);
});
