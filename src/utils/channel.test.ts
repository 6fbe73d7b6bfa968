import {aChannel} from '@test/fixtures';

import {generateChannelNameFromDisplayName, selectDefaultChannelForTeam, validateDisplayName} from './channel';
import {getIntlShape} from './intl';

const channels = [
  aChannel({id: 'town', name: 'town-square', display_name: 'Town Square'}),
  aChannel({id: 'ten', display_name: 'Room 10'}),
  aChannel({id: 'nine', display_name: 'room 9'}),
  aChannel({id: 'private', display_name: 'A', type: 'P'}),
  aChannel({id: 'elsewhere', display_name: 'A', team_id: 'other'}),
];

test.each([
  {joined: ['ten', 'town'], permissions: [], opens: 'town'},
  {joined: ['ten'], permissions: ['join_public_channels'], opens: 'town'},
  {joined: ['ten', 'nine', 'private', 'elsewhere'], permissions: [], opens: 'nine'},
  {joined: [], permissions: [], opens: 'town'},
])('a member of $joined with $permissions lands in $opens', ({joined, permissions, opens}) => {
  const memberships = joined.map((id) => ({channel_id: id}));
  expect(selectDefaultChannelForTeam(channels, memberships, 'team', [{permissions}], 'en')?.id).toBe(opens);
});

test.each([
  [0, 'Channel name is required'],
  [64, ''],
  [65, 'Channel name must be less than 64 characters'],
])('a display name of %i characters gives %p', (length, error) => {
  expect(validateDisplayName(getIntlShape('en'), 'x'.repeat(length))).toEqual({error});
});

test.each([
  [' Café  au-lait! ', /^cafe-au-lait$/],
  ['Straße - Łódź_2', /^strasse-lodz_2$/],
  ['Привет!', /^[0-9a-f-]{36}$/],
])('a channel called %p gets a name like %p', (displayName, name) => {
  expect(generateChannelNameFromDisplayName(displayName)).toMatch(name);
});
