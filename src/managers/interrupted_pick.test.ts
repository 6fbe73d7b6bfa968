import {eventually} from '@test/eventually';
import {signedInServer} from '@test/signed_in_server';

import {getDraft} from '@/database/queries/draft';
import {testDevice} from '@/platform/testing';
import {startDetached} from '@/utils/detached';

import {attachInterruptedPick, pickFor} from './interrupted_pick';

const PHOTO = {fileName: 'photo.jpg', type: 'image/jpeg', content: 'light'};

test('a photo for which the app was ended is attached to its draft at the next start, and to none after that', async () => {
  const {serverUrl, database} = await signedInServer();
  const names = async () => (await getDraft(database, 'channel', 'root'))?.files.map(({id, name}) => id && name);

  // The picker never answers, as when Android ends the app behind the camera.
  startDetached(
    pickFor({serverUrl, channelId: 'channel', rootId: 'root'}, () => new Promise(() => {})),
    'Picking',
  );
  testDevice.pickers.interrupt([PHOTO]);
  await eventually(async () => {
    await attachInterruptedPick();
    expect(await names()).toEqual(['photo.jpg']);
  });

  testDevice.pickers.interrupt([PHOTO]);
  await attachInterruptedPick();
  expect(await names()).toEqual(['photo.jpg']);
});
