import {aPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';

import {updateDraftMessage} from './draft';
import {keepUnsentTexts, prepareKeptTexts} from './kept_texts';

test('what was unsent comes back as one draft, and a burning message still burns', async () => {
  const {serverUrl, database, operator} = await signedInServer();
  const secret = aPost({id: 'p', pending_post_id: 'p', message: 'secret', type: 'burn_on_read'});
  await operator.handlePosts({actionType: '', posts: [secret], prepareRecordsOnly: false});
  await updateDraftMessage(serverUrl, 'channel', '', 'and more');

  await keepUnsentTexts(serverUrl);
  expect(prepareKeptTexts(database, serverUrl, 'user')).toMatchObject([
    {message: 'secret\nand more', type: 'burn_on_read', metadata: {borConfig: {enabled: true}}},
  ]);
});
