import {answerAlert} from '@test/alerts';
import {aFile, aPost} from '@test/fixtures';
import {headerButton, pressHeaderButton} from '@test/header_button';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {fireEvent, screen, waitFor} from '@testing-library/react-native';

import {loseChannel} from '@/actions/remote/channel_join';
import {testDevice} from '@/platform/testing';
import type {FileInfo} from '@/types/file';
import {delay} from '@/utils/promises';

import {EditPost} from '.';

async function edit(files: FileInfo[], text: string) {
  const signedIn = await signedInServer({
    prepare: (server) => ['agenda', 'late', 'removed'].forEach((id) => server.addFile(`${id}.txt`, id, {id})),
    posts: [aPost({message: 'precious'})],
  });
  renderInApp(<EditPost postId='post' canDelete files={files} />, signedIn);
  const field = await screen.findByTestId('edit_post.message.input');
  fireEvent.changeText(field, text);
  return {...signedIn, post: signedIn.server.state.posts.require('post')};
}

test('an emptied message is deleted only when the user says so', async () => {
  const {post} = await edit([], '');
  pressHeaderButton();
  await answerAlert('Cancel');
  fireEvent.changeText(await screen.findByDisplayValue('precious'), '');
  expect(post.delete_at).toBe(0);
  pressHeaderButton();
  await answerAlert('Delete');
  await waitFor(() => expect(post.delete_at).toBeGreaterThan(0));
});

test('an edit keeps a file whose removal was cancelled, and what another device has changed meanwhile', async () => {
  const agenda = aFile({id: 'agenda', name: 'agenda.txt'});
  const {operator, post} = await edit([agenda, aFile({id: 'removed'})], 'edited');
  await operator.handleFiles({files: [agenda, aFile({id: 'late'})], prepareRecordsOnly: false});
  fireEvent.press(screen.getByLabelText('Remove agenda.txt'));
  await answerAlert('Cancel');
  pressHeaderButton();
  await waitFor(() => expect(post).toMatchObject({message: 'edited', file_ids: ['agenda', 'late']}));
});

test('an edit waits for a file that is being uploaded', async () => {
  await edit([aFile({id: undefined, clientId: 'new'})], 'edited');
  expect(headerButton().disabled).toBe(true);
});

test('an edit that fails after the editor was closed can be sent again', async () => {
  const {server, post} = await edit([], 'edited');
  server.answerWith(403, 'PUT', {times: 1});
  pressHeaderButton();
  screen.unmount();
  await answerAlert('Try Again');
  await waitFor(() => expect(post.message).toBe('edited'));
});

async function loseChannelWhileEditing() {
  const {serverUrl} = await edit([], 'edited');
  await loseChannel(serverUrl, 'channel');
}

test('what was typed can be copied when the channel is lost', async () => {
  await loseChannelWhileEditing();
  expect((await answerAlert('Copy Text')).message).toBe('edited');
  await waitFor(() => expect(testDevice.clipboard.copied()).toEqual(['edited']));
});

test('under copy protection, the loss of the channel offers no copy', async () => {
  testDevice.gates.setManagedConfig({copyAndPasteProtection: 'true'});
  await loseChannelWhileEditing();
  await delay(50);
  expect(testDevice.alerts.current()).toBeUndefined();
});
