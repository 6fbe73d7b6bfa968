import {aPost} from '@test/fixtures';
import {renderInApp} from '@test/render';
import {signedInServer} from '@test/signed_in_server';
import {act, waitFor} from '@testing-library/react-native';

import {removePost} from '@/actions/local/post';
import {Screens} from '@/constants/screens';
import {connectRouter} from '@/managers/navigation/root';
import {testDevice} from '@/platform/testing';

import {PdfViewer} from '.';

test('an open PDF closes when its message burns or is deleted', async () => {
  const {serverUrl, database} = await signedInServer({posts: [aPost()]});
  testDevice.router.setStack(Screens.CHANNEL, Screens.PDF_VIEWER);
  connectRouter(testDevice.router.port);
  renderInApp(<PdfViewer title='Plan' allowPdfLinkNavigation={false} postId='post' filePath='' />, {
    serverUrl,
    database,
  });
  await act(() => database.table('Post').fetch());
  expect(testDevice.router.moves()).toEqual([]);
  await act(() => removePost(serverUrl, {id: 'post', type: ''}));
  await waitFor(() => expect(testDevice.router.moves()).toEqual([{kind: 'back'}]));
});
