import {aTeam} from '@test/fixtures';

import {selectDefaultTeam, sortTeamsByUserPreference} from './team';

const teams = Object.freeze([
  aTeam({id: 't1', name: 'ten', display_name: 'Team 10'}),
  aTeam({id: 't2', name: 'two-b', display_name: 'Team 2'}),
  aTeam({id: 't3', name: 'two-a', display_name: 'Team 2'}),
]);

test.each([
  ['', 't3 t2 t1'],
  ['gone', 't3 t2 t1'],
  ['t2,t1', 't2 t1 t3'],
  ['t1,,t2,t1', 't1 t2 t3'],
])('the team order %p gives %s', (order, ids) => {
  expect(sortTeamsByUserPreference(teams, 'en', order).map(({id}) => id)).toEqual(ids.split(' '));
});

test.each([
  ['TEN', 't1'],
  ['gone', 't2'],
  ['', 't2'],
])('with the primary team %p the default team is %s', (primary, id) => {
  expect(selectDefaultTeam(teams, 'en', 't2', primary)?.id).toBe(id);
});
