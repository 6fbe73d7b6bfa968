// These screens take a channel's place: a phone shows them above the channel list, a tablet beside it.

import {localAction} from '@/actions/frame';
import type {DraftScreenTab} from '@/constants/draft';
import {Screens, type TeamScreen} from '@/constants/screens';
import {getCurrentTeamId} from '@/database/queries/system';
import {beginChoice} from '@/managers/choice';
import {dismissAllRoutesAndPopToScreen, showInHome} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';

import {storePlace} from './team_history';

/** See `beginChoice`. */
type Options = {unasked?: boolean};

/** Opens the threads that the user follows in the given team, or else in the current one. */
export function switchToGlobalThreads(serverUrl: string, teamId?: string, options?: Options) {
  return switchToTeamScreen('switchToGlobalThreads', serverUrl, Screens.GLOBAL_THREADS, teamId, options);
}

/** Opens the drafts and scheduled posts of the given team, or else of the current one. */
export function switchToGlobalDrafts(
  serverUrl: string,
  teamId?: string,
  initialTab?: DraftScreenTab,
  options?: Options,
) {
  const show = () =>
    NavigationStore.isScreenInStack(Screens.GLOBAL_DRAFTS)
      ? dismissAllRoutesAndPopToScreen(Screens.GLOBAL_DRAFTS)
      : showInHome(Screens.GLOBAL_DRAFTS, {initialTab});
  return switchToTeamScreen('switchToGlobalDrafts', serverUrl, Screens.GLOBAL_DRAFTS, teamId, options, show);
}

/** Opens the checklist runs in which the user takes part in the given team, or else in the current one. */
export function switchToGlobalTactoras(serverUrl: string, teamId?: string, options?: Options) {
  return switchToTeamScreen('switchToGlobalTactoras', serverUrl, Screens.PARTICIPANT_TACTORAS, teamId, options);
}

function switchToTeamScreen(
  name: string,
  serverUrl: string,
  screen: TeamScreen,
  wantedTeamId?: string,
  {unasked}: Options = {},
  show = () => showInHome(screen),
) {
  const isNewest = beginChoice(undefined, {unasked});
  return localAction(name, serverUrl, async ({database, operator}) => {
    const teamId = wantedTeamId || (await getCurrentTeamId(database));
    if (!teamId) {
      throw new Error('no team to switch to');
    }
    if (!isNewest()) {
      return {};
    }
    await storePlace(operator, {teamId, id: screen}, [], name);
    await show();
    return {};
  });
}
