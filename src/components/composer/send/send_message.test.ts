import {answerAlert} from '@test/alerts';
import {eventually} from '@test/eventually';
import {aFile} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';
import {firstValueFrom} from 'rxjs';

import type {FileInfo} from '@/types/file';
import {getIntlShape} from '@/utils/intl';

import {sendMessage} from './send_message';
import {observeSendSettings} from './settings';

const UPLOADED = aFile({post_id: ''});
const LOST = aFile({id: '', name: 'lost.txt', failed: true});
const MEMBERS_TO_ASK_ABOUT = {membersCount: 50, enableConfirmNotificationsToChannel: true, useChannelMentions: true};

/** Alice presses Send on a draft or a scheduled post, whose files may be on the server or lost on the way. */
async function send(text: string, {files = [], claim}: {files?: FileInfo[]; claim?: () => Promise<boolean>} = {}) {
  const {serverUrl, database, server} = await signedInServer();
  server.state.files.save({id: 'file', info: {...UPLOADED, id: 'file'}, bytes: Buffer.from(''), publicKey: ''});
  const settings = {...(await firstValueFrom(observeSendSettings(database, 'channel'))), ...MEMBERS_TO_ASK_ABOUT};
  const clearDraft = jest.fn(async () => {});
  const sending = sendMessage({
    place: {serverUrl, channelId: 'channel', rootId: ''},
    draft: {message: text, files, metadata: null},
    settings,
    clearDraft,
    claim,
    intl: getIntlShape('en'),
    rootId: '',
    text,
    timezoneCount: 0,
  });
  return {server, clearDraft, sending};
}

test.each([
  {text: 'Lunch, @all?', refuse: 'Cancel', accept: 'Confirm', fileIds: undefined},
  {text: 'See these', files: [UPLOADED, LOST], refuse: 'No', accept: 'Yes', fileIds: ['file']},
])('"$text" goes out only after "$accept"', async ({text, files, refuse, accept, fileIds}) => {
  const refused = await send(text, {files});
  await answerAlert(refuse);
  await refused.sending;
  expect(refused.clearDraft).not.toHaveBeenCalled();
  expect(refused.server.requests).toEqual([]);

  const accepted = await send(text, {files});
  await answerAlert(accept);
  await accepted.sending;
  const sent = () => accepted.server.state.postsInChannel.of('channel').find(({message}) => message === text);
  await eventually(() => expect(sent()?.file_ids).toEqual(fileIds));
  expect(accepted.clearDraft).toHaveBeenCalled();
});

test('a scheduled post that looks like a command goes out early as a message, with its files', async () => {
  const {server, sending} = await send('/plan is attached', {files: [UPLOADED], claim: async () => true});
  await sending;
  await eventually(() =>
    expect(server.state.postsInChannel.of('channel')).toMatchObject([
      {message: '/plan is attached', file_ids: ['file']},
    ]),
  );
});
