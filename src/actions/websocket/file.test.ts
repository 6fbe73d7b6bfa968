import {hearEvents} from '@test/events';
import {signedInServer} from '@test/signed_in_server';

import {dismissSnackBar, SnackBarStore} from '@/managers/snack_bar';
import {EphemeralStore} from '@/utils/ephemeral_store';

beforeEach(dismissSnackBar);

test.each([
  {download_type: 'file', shown: 'A virus was found'},
  {download_type: 'thumbnail', shown: undefined},
])('a refused $download_type is remembered, and the user is told: $shown', async ({download_type, shown}) => {
  const {server} = await signedInServer();
  const data = {file_id: download_type, download_type, rejection_reason: 'A virus was found'};
  await hearEvents(server, () => server.emit('file_download_rejected', data));
  expect(EphemeralStore.isFileRejected(server.url, download_type)).toBe(true);
  expect(SnackBarStore.get()?.customMessage).toBe(shown);
});
