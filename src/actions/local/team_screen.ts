import type {ScreenName} from '@/constants/screens';
import type {ServerDataOperator} from '@/database/operator/server';
import {getCurrentTeamId} from '@/database/queries/system';

import {setCurrentTeamAndChannelId} from './system';
import {addChannelToTeamHistory} from './team_history';

/** For a screen that takes the place of a channel: at once no channel is current, and the history is prepared. */
export async function enterTeamScreen(operator: ServerDataOperator, screen: ScreenName, wantedTeamId?: string) {
  const teamId = wantedTeamId || (await getCurrentTeamId(operator.database));
  if (!teamId) {
    throw new Error('no team to switch to');
  }
  await setCurrentTeamAndChannelId(operator, teamId, '');
  return addChannelToTeamHistory(operator, teamId, screen, {prepareRecordsOnly: true});
}
