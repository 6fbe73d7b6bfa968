import {aPost} from '@test/fixtures';
import {emptyServerDatabase, storeRows} from '@test/server_database';

import {prepareDeleteQuotes, syncPermalinkPreviewsForEditedPost} from './quotes';

test('an edit reaches the live posts that quote an older text, a deletion all that quote the post, and neither others', async () => {
  const database = await emptyServerDatabase();
  const quoting = (post_id: string, edit_at: number) => ({
    embeds: [{type: 'permalink', data: {post_id, team_name: 't', post: {message: 'old', edit_at, type: ''}}}],
  });
  await storeRows(
    database.table('Post'),
    {id: 'stale', metadata: quoting('edited', 0)},
    {id: 'fresh', metadata: quoting('edited', 5)},
    {id: 'deleted', metadata: quoting('edited', 0), deleteAt: 1},
    {id: 'other', metadata: quoting('edited-too', 0)},
  );
  const updated = await syncPermalinkPreviewsForEditedPost(database, aPost({id: 'edited', message: 'new', edit_at: 5}));
  expect(updated.map(({id}) => id)).toEqual(['stale']);
  expect(updated[0].metadata?.embeds?.[0].data).toMatchObject({team_name: 't', post: {message: 'new', type: ''}});

  const without = await prepareDeleteQuotes(database, ['edited']);
  expect(without.map(({id, metadata}) => [id, metadata?.embeds])).toEqual([
    ['stale', []],
    ['fresh', []],
  ]);
});
