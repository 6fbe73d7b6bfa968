import {hearEvents} from '@test/events';
import {signedInServer} from '@test/signed_in_server';

import {SnackBarStore} from '@/managers/snack_bar';

test('a toast is shown, and one without a text does not replace it', async () => {
  const {server} = await signedInServer();
  await hearEvents(server, () => ['Done', '', {}].forEach((message) => server.emit('show_toast', {message})));
  expect(SnackBarStore.get()).toMatchObject({barType: 'PLUGIN_TOAST', customMessage: 'Done'});
});
