import {eventually} from '@test/eventually';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, fireEvent, renderHook, screen, waitFor} from '@testing-library/react-native';

import {PostConfigProvider, usePostConfig} from '@/components/post_list/post_config';
import type {Screens} from '@/constants/screens';
import {usePropsFromParams} from '@/managers/navigation/params';
import {connectRouter} from '@/managers/navigation/root';
import {SnackBarStore} from '@/managers/snack_bar';
import {documents} from '@/platform/documents';
import {testDevice} from '@/platform/testing';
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

function openedGallery() {
  testDevice.router.setParams(testDevice.router.moves().at(-1)?.params ?? {});
  return renderHook(() => usePropsFromParams<typeof Screens.GALLERY>()).result.current;
}

afterEach(jest.restoreAllMocks);
beforeAll(() => connectRouter(testDevice.router.port));

test('four of five pictures are shown, and a press opens the one that was pressed', async () => {
  await showFiles(['plan.pdf', 'a.png', 'b.png', 'c.png', 'd.png', 'e.png']);
  expect(screen.getByText('+1')).toBeTruthy();
  expect(screen.queryByLabelText('e.png')).toBeNull();
  press('b.png');
  const {initialIndex, items} = openedGallery();
  expect(items.map(({name}) => name)).toEqual(['a.png', 'b.png', 'c.png', 'd.png', 'e.png', 'plan.pdf']);
  expect(initialIndex).toBe(1);
});

test('an archive opens the gallery, where it can be saved, and is not fetched before', async () => {
  const {server} = await showFiles(['a.png', 'plan.pdf', 'sources.zip']);
  press('sources.zip');
  const {initialIndex, items} = openedGallery();
  expect(items[initialIndex]).toMatchObject({name: 'sources.zip', type: 'file'});
  expect(server.requests).toEqual([]);
});

test.each([
  ['a device with a reader', true, 'openDocument'],
  ['an iPhone, which would draw its first page only,', false, 'pdf_viewer'],
])('on %s a PDF opens whole', async (_device, opensPdfs, opener) => {
  jest.replaceProperty(documents, 'opensPdfs', opensPdfs);
  await showFiles(['plan.pdf']);
  press('plan.pdf');
  const opened = () => [testDevice.documents.done.at(-1)?.action, testDevice.router.moves().at(-1)?.pathname];
  await waitFor(() => expect(opened().join()).toContain(opener));
});

test('a drawing is not loaded before it is opened', async () => {
  await showFiles(['a.svg']);
  expect(screen.getByTestId('drawing_tile')).toBeTruthy();
  press('a.svg');
  expect(openedGallery().items).toMatchObject([{name: 'a.svg', type: 'image'}]);
});

test('a program cannot pass for a picture by turning its name round', async () => {
  await showFiles(['holiday\u202egnp.exe']);
  expect(screen.getByText('holidaygnp.exe')).toBeTruthy();
});

test('where downloads are forbidden a picture still opens, and a document stays on the server', async () => {
  const {server} = await showFiles(['a.png', 'plan.pdf'], {EnableMobileFileDownload: 'false'});
  press('a.png');
  press('plan.pdf');
  expect(openedGallery().initialIndex).toBe(0);
  await eventually(() => expect(testDevice.alerts.current()?.title).toBe('Download disabled'));
  expect(server.requests).toEqual([]);
});

test('a picture that a plugin rejects becomes a card that tells the reason', async () => {
  const {filesInfo, serverUrl} = await showFiles(['a.png']);
  act(() => EphemeralStore.addRejectedFile(serverUrl, filesInfo[0].id ?? '', 'Classified'));
  expect(screen.queryByTestId('image-row')).toBeNull();
  press('a.png');
  expect(SnackBarStore.get()?.customMessage).toBe('Classified');
});
