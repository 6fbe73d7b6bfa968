import {aChannel, aUser} from '@test/fixtures';
import {signedInServer} from '@test/signed_in_server';
import {createIntl} from 'react-intl';
import {firstValueFrom} from 'rxjs';

import {storeProfile} from '@/actions/local/user';
import {fetchMyChannel} from '@/actions/remote/channel';
import {getIntlConfig} from '@/utils/locale';

import {bestEntry, rankEntries} from './entries';
import {observeStoredMatches} from './stored_matches';

const intl = createIntl(getIntlConfig('en'));
const called = (name: string, fields = {}) => aChannel({id: name, name, display_name: name, ...fields});

const FOUND = [
  called('Old thunder', {delete_at: 1}),
  called('Python'),
  called('Theory'),
  called('Theatre'),
  called('Theirs', {team_id: 'foreign'}),
  called('Unrelated'),
];

async function find(term: string, joined: string[]) {
  const {serverUrl, database} = await signedInServer({
    config: {CollapsedThreads: 'always_on'},
    prepare: (server) =>
      joined.forEach((name) =>
        server.addChannel({id: name, display_name: name, ...(name.includes(',') && {type: 'G', team_id: ''})}),
      ),
  });
  await Promise.all(joined.map((id) => fetchMyChannel(serverUrl, id)));
  await storeProfile(serverUrl, aUser({id: 'thea', username: 'thea', first_name: 'Thea', last_name: 'Thorn'}));
  await storeProfile(serverUrl, aUser({id: 'ann', username: 'ann', first_name: 'Ann', last_name: 'Thiel'}));
  // Some directories write an accent behind its letter.
  await storeProfile(serverUrl, aUser({id: 'dung', username: 'dv', first_name: 'Dũng'.normalize('NFD')}));
  const stored = await firstValueFrom(observeStoredMatches(database, term));
  return {stored, entries: rankEntries(intl, stored, FOUND)};
}

async function rank(term: string, joined: string[]) {
  return (await find(term, joined)).entries.map(({id}) => id);
}

test.each([
  {term: 'TH', ids: ['threads', 'Theatre', 'Small things', 'thea', 'Theory', 'ann', 'Python', 'Old thunder']},
  {term: '@th', ids: ['thea', 'ann']},
  {term: 'dũng', ids: ['dung']},
  {term: 'threads ', ids: []},
])('"$term" finds $ids', async ({term, ids}) => {
  expect(await rank(term, ['Small things', 'Theatre'])).toEqual(ids);
});

test('enough joined channels leave no room for anything else', async () => {
  const joined = Array.from({length: 15}, (_, index) => [`The ${index}`, `All the ${index}`]).flat();
  const ids = await rank('the', joined);
  expect(ids).toHaveLength(21);
  expect(joined).toEqual(expect.arrayContaining(ids));
});

test.each([
  {term: 'ann', first: 'Theatre, Ann', best: 'ann'},
  {term: 'thea', first: 'Theatre, Ann', best: 'Theatre'},
  {term: 'small', first: 'Small things', best: 'Small things'},
  {term: 'threads', first: 'threads', best: 'threads'},
])('Enter after "$term" opens $best', async ({term, first, best}) => {
  const {stored, entries} = await find(term, ['Small things', 'Theatre', 'Theatre, Ann']);
  expect(entries[0].id).toBe(first);
  expect(bestEntry(entries, [...stored.channelsMatchStart, ...stored.usersMatchStart])?.id).toBe(best);
});
