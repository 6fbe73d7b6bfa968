import {eventually} from '@test/eventually';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, screen} from '@testing-library/react-native';

import {SnackBarStore} from '@/managers/snack_bar';
import {testDevice} from '@/platform/testing';
import {PostConfigProvider, usePostConfig} from '@/screens/post_list/post_config';
import {EphemeralStore} from '@/utils/ephemeral_store';

import {Files} from '.';

async function showFiles(names: string[], config?: Record<string, string>) {
  const signedIn = await signedInServer({config});
  const filesInfo = names.map((name) => signedIn.server.addFile(name, Buffer.from(name), {user_id: 'user'}));
  const PostFiles = () => <Files postId='post' location='channel' filesInfo={filesInfo} rules={usePostConfig()} />;
  renderInApp(
    <PostConfigProvider>
      <PostFiles />
    </PostConfigProvider>,
    signedIn,
  );
  await screen.findByTestId('files-container');
  return {...signedIn, filesInfo};
}

const press = (name: string) => fireEvent.press(screen.getByRole('button', {name: new RegExp(name)}));

test('four of five pictures are shown, and a press opens the one that was pressed', async () => {
  await showFiles(['plan.pdf', 'a.png', 'b.png', 'c.png', 'd.png', 'e.png']);
  expect(screen.getByText('+1')).toBeTruthy();
  expect(screen.queryByLabelText('e.png')).toBeNull();
  press('b.png');
  await eventually(() => expect(testDevice.documents.done).toMatchObject([{action: 'openDocument', title: 'b.png'}]));
});

test.each(['a.png', 'plan.pdf'])('%s stays on a server that forbids downloads', async (name) => {
  const {server} = await showFiles([name], {EnableMobileFileDownload: 'false'});
  press(name);
  await eventually(() => expect(testDevice.alerts.current()?.title).toBe('Download disabled'));
  expect(server.requests).toEqual([]);
});

test('a picture that a plugin rejects becomes a card that tells the reason', async () => {
  const {filesInfo} = await showFiles(['a.png']);
  act(() => EphemeralStore.addRejectedFile(filesInfo[0].id ?? '', 'Classified'));
  expect(screen.queryByTestId('image-row')).toBeNull();
  press('a.png');
  expect(SnackBarStore.get()?.customMessage).toBe('Classified');
});
