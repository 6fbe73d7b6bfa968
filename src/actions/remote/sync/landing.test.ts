import {aChannel, aChannelMembership} from '@test/fixtures';
import {emptyServerDatabase} from '@test/server_database';

import {ServerDataOperator} from '@/database/operator/server';

import {chooseMove, type Situation} from './after_load';
import {entryInitialChannelId} from './landing';

const membershipsIn = (ids: string[]) => ids.map((id) => aChannelMembership({channel_id: id}));
const at = (teamId: string, channelId: string) => ({teamId, channelId});

test.each([
  {name: 'the wanted channel', wanted: at('team', 'b'), history: ['a'], lands: 'b'},
  {name: 'a direct channel, whatever the team', wanted: at('left', 'direct'), history: ['a'], lands: 'direct'},
  {name: 'the last visited one that is still joined', wanted: at('left', 'b'), history: ['gone', 'a'], lands: 'a'},
  {name: 'the checklists', history: ['participant_tactoras', 'a'], lands: 'participant_tactoras'},
  {name: 'the default channel', joined: ['a', 'town-square'], lands: 'town-square'},
  {name: 'the first public one by name', lands: 'a'},
  {name: 'none', joined: ['direct'], lands: ''},
])('the user lands in $name', async ({wanted = at('', ''), history = [], joined = ['a', 'b', 'direct'], lands}) => {
  const database = await emptyServerDatabase();
  const teamChannelHistories = [{id: 'team', channel_ids: history}];
  await new ServerDataOperator(database).handleTeamChannelHistory({teamChannelHistories, prepareRecordsOnly: false});
  const channels = [
    ...['b', 'a', 'town-square'].map((id) => aChannel({id, name: id, display_name: id})),
    aChannel({id: 'direct', type: 'D', team_id: ''}),
  ];
  const chData = {channels, memberships: membershipsIn(joined)};
  expect(await entryInitialChannelId(database, wanted, 'team', 'en', chData)).toBe(lands);
});

const UNCHANGED: Situation = {
  before: at('team', 'a'),
  now: at('team', 'a'),
  initialTeamId: 'team',
  initialChannelId: 'a',
  chData: {channels: [], memberships: membershipsIn(['a', 'b'])},
  isTablet: false,
  isChannelInStack: false,
  isReadingArchive: false,
};

test.each<[string, Partial<Situation>, ReturnType<typeof chooseMove>]>([
  ['nothing has changed', {}, 'stay'],
  ['a phone has no team yet', {now: at('', '')}, at('team', '')],
  ['a tablet has no team yet', {now: at('', ''), isTablet: true}, at('team', 'a')],
  ['the user went to another team', {now: at('second', 'x')}, 'stay'],
  ['the team is lost', {initialTeamId: 'second'}, 'leaveTeam'],
  ['the open channel is lost', {initialChannelId: 'b', isChannelInStack: true}, 'leaveChannel'],
  ['the last channel is lost', {initialChannelId: 'b'}, at('team', 'b')],
  ['the user went to another of their channels', {now: at('team', 'b'), isTablet: true}, 'stay'],
  ['the user went to a lost channel', {now: at('team', 'lost'), isTablet: true}, 'leaveChannel'],
  ['the user closed the channel', {now: at('team', ''), isTablet: true}, 'stay'],
])('after a synchronisation, when %s', (_name, changes, move) => {
  expect(chooseMove({...UNCHANGED, ...changes})).toEqual(move);
});
