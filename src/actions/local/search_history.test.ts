import {signedInServer} from '@test/signed_in_server';

import {queryTeamSearchHistoryByTeamId} from '@/database/queries/team';

import {addSearchToTeamSearchHistory} from './search_history';

test.each([
  {term: 'new', count: 16, oldest: 'term 5'},
  {term: 'term 3', count: 20, oldest: 'term 0'},
])('searching for "$term" after twenty others leaves $count', async ({term, count, oldest}) => {
  const {serverUrl, database, operator} = await signedInServer();
  const teamSearchHistories = Array.from({length: 20}, (_, index) => ({
    team_id: 'team',
    term: `term ${index}`,
    display_term: `term ${index}`,
    created_at: index,
  }));
  await operator.handleTeamSearchHistory({teamSearchHistories, prepareRecordsOnly: false});

  await addSearchToTeamSearchHistory(serverUrl, 'team', term);

  const terms = (await queryTeamSearchHistoryByTeamId(database, 'team').fetch()).map((entry) => entry.term);
  expect([terms.length, terms.at(0), terms.at(-1)]).toEqual([count, term, oldest]);
});
