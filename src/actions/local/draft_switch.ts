import {localAction} from '@/actions/frame';
import type {DraftScreenTab} from '@/constants/post_draft';
import {Screens} from '@/constants/screens';
import {dismissAllRoutesAndPopToScreen, showInHome} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';

import {enterTeamScreen} from './team_screen';

/** Opens the drafts and scheduled posts of the team; without one, of the current team. */
export function switchToGlobalDrafts(serverUrl: string, teamId?: string, initialTab?: DraftScreenTab) {
  return localAction('switchToGlobalDrafts', serverUrl, async ({operator}) => {
    const entered = await enterTeamScreen(operator, Screens.GLOBAL_DRAFTS, teamId);
    if (NavigationStore.isScreenInStack(Screens.GLOBAL_DRAFTS)) {
      await dismissAllRoutesAndPopToScreen(Screens.GLOBAL_DRAFTS);
    } else {
      await showInHome(Screens.GLOBAL_DRAFTS, {initialTab});
    }
    return entered;
  });
}
