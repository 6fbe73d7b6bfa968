import type {ScreenName} from '@/constants/screens';
import type {ServerDataOperator} from '@/database/operator/server';
import {getCurrentTeamId} from '@/database/queries/system';

import {type Models, storeChanges} from './batch';
import {prepareCommonSystemValues} from './system';
import {addChannelToTeamHistory} from './team_history';

/** For a screen that takes the place of a channel: it is the last one of the team's history, and no channel is current. */
export async function enterTeamScreen(
  operator: ServerDataOperator,
  screen: ScreenName,
  wantedTeamId?: string,
): Promise<Models> {
  const teamId = wantedTeamId || (await getCurrentTeamId(operator.database));
  if (!teamId) {
    throw new Error('no team to switch to');
  }
  const changes = [
    prepareCommonSystemValues(operator, {currentTeamId: teamId, currentChannelId: ''}),
    addChannelToTeamHistory(operator, teamId, screen, {prepareRecordsOnly: true}),
  ];
  return storeChanges(operator, changes, 'enterTeamScreen');
}
