import {aPost, aScheduledPost} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';
import {firstValueFrom, of, race} from 'rxjs';

import {openStoredPosts} from './stored_posts';

test('the number of scheduled messages is known with the posts, since a line that came later would move them', async () => {
  const {database, operator} = await signedInServer({posts: [aPost()]});
  await operator.handleScheduledPosts({
    actionType: 'CREATE_OR_UPDATED_SCHEDULED_POST',
    scheduledPosts: [aScheduledPost()],
    prepareRecordsOnly: false,
  });
  const {stored$, scheduledCount$} = openStoredPosts(database, 'channel');
  const known = new Promise((resolve, reject) => {
    stored$.subscribe({next: () => resolve(firstValueFrom(race(scheduledCount$, of('unknown')))), error: reject});
  });
  expect(await known).toBe(1);
});
