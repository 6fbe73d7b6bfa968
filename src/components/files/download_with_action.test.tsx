import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {screen, waitFor} from '@testing-library/react-native';

import {fileToGalleryItem} from '@/components/gallery/items';
import {testDevice} from '@/platform/testing';
import type {GalleryItem} from '@/types/gallery';

import {type DownloadAction, DownloadWithAction} from './download_with_action';

async function setUp(name: string) {
  const signedIn = await signedInServer();
  const item = fileToGalleryItem(signedIn.server.addFile(name, `<html>${name}`));
  const run = (action: DownloadAction, changes?: Partial<GalleryItem>) =>
    renderInApp(
      <DownloadWithAction
        action={action}
        item={{...item, ...changes}}
        enableSecureFilePreview={false}
        onDone={jest.fn()}
      />,
      signedIn,
    );
  return {server: signedIn.server, run};
}

test.each([
  {action: 'downloading', name: 'a.png', done: {action: 'saveToPhotos'}},
  {action: 'downloading', name: 'a.html', done: {action: 'saveFile'}},
  {action: 'sharing', name: 'a.png', done: {action: 'shareFile'}},
  {action: 'opening', name: 'a.txt', done: {action: 'openDocument', title: 'a.txt'}},
] as const)('$action $name ends in $done.action', async ({action, name, done}) => {
  (await setUp(name)).run(action);
  await waitFor(() => expect(testDevice.documents.done).toMatchObject([done]));
});

test('a refusal is told, and not saved as the file', async () => {
  const {server, run} = await setUp('a.png');
  server.answerWith(403);
  run('downloading');
  await screen.findByText('Unable to download the file. Try again later');
  expect(testDevice.documents.done).toEqual([]);
});

test('a full device is named as the reason why a file does not come', async () => {
  const {run} = await setUp('a.png');
  testDevice.files.failNextWrite(Object.assign(new Error('Quota'), {name: 'QuotaExceededError'}));
  run('downloading');
  await screen.findByText(/no storage left/);
});

test('a changed profile picture is fetched anew, into a file that is called like the person', async () => {
  const {server, run} = await setUp('a.png');
  for (const lastPictureUpdate of [1, 1, 2]) {
    run('downloading', {type: 'avatar', id: server.user('alice').id, name: 'J.R. Smith', lastPictureUpdate});
    await screen.findByText('Image saved');
  }
  expect(server.requests.filter((request) => request.includes('/image'))).toHaveLength(2);
  expect(testDevice.documents.done.at(-1)).toMatchObject({path: expect.stringContaining('/J.R. Smith.png')});
});
