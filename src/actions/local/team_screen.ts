// These screens take a channel's place: a phone shows them above the channel list, a tablet beside it.

import {localAction} from '@/actions/frame';
import type {DraftScreenTab} from '@/constants/draft';
import {Screens, type TeamScreen} from '@/constants/screens';
import {getCurrentTeamId} from '@/database/queries/system';
import {beginChoice} from '@/managers/choice';
import {dismissAllRoutesAndPopToScreen, showInHome} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';

import {storePlace} from './team_history';

/** Opens the threads that the user follows in the given team, or else in the current one. */
export function switchToGlobalThreads(serverUrl: string, teamId?: string) {
  return switchToTeamScreen('switchToGlobalThreads', serverUrl, Screens.GLOBAL_THREADS, teamId);
}

/** Opens the drafts and scheduled posts of the given team, or else of the current one. */
export function switchToGlobalDrafts(serverUrl: string, teamId?: string, initialTab?: DraftScreenTab) {
  return switchToTeamScreen('switchToGlobalDrafts', serverUrl, Screens.GLOBAL_DRAFTS, teamId, () =>
    NavigationStore.isScreenInStack(Screens.GLOBAL_DRAFTS)
      ? dismissAllRoutesAndPopToScreen(Screens.GLOBAL_DRAFTS)
      : showInHome(Screens.GLOBAL_DRAFTS, {initialTab}),
  );
}

/** Opens the checklist runs in which the user takes part in the given team, or else in the current one. */
export function switchToGlobalTactoras(serverUrl: string, teamId?: string) {
  return switchToTeamScreen('switchToGlobalTactoras', serverUrl, Screens.PARTICIPANT_TACTORAS, teamId);
}

function switchToTeamScreen(
  name: string,
  serverUrl: string,
  screen: TeamScreen,
  wantedTeamId?: string,
  show = () => showInHome(screen),
) {
  beginChoice();
  return localAction(name, serverUrl, async ({database, operator}) => {
    const teamId = wantedTeamId || (await getCurrentTeamId(database));
    if (!teamId) {
      throw new Error('no team to switch to');
    }
    await storePlace(operator, {teamId, id: screen}, [], name);
    await show();
    return {};
  });
}
