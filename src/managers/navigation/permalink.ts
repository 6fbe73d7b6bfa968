import {type ActionResult, localAction} from '@/actions/frame';
import {DeepLink} from '@/constants/deep_links';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {getCurrentTeam} from '@/database/queries/team';
import {events} from '@/platform/events';

import {dismissToStackRoot, navigateToScreen} from './navigate';

let isShowingPermalink = false;

/** Shows a post among its neighbours. A link that names no team of its own means the current one. */
export function showPermalink(serverUrl: string, teamName: string, postId: string): Promise<ActionResult> {
  return localAction(
    'showPermalink',
    serverUrl,
    async ({database}) => {
      const currentTeam = !teamName || teamName === DeepLink.Redirect ? await getCurrentTeam(database) : undefined;
      await displayPermalink(currentTeam?.name ?? teamName, postId);
      return {};
    },
    {log: false},
  );
}

/** Closes an open permalink first, so that they never lie on one another. */
async function displayPermalink(teamName: string, postId: string): Promise<void> {
  events.emit(Events.BLUR_AND_DISMISS_KEYBOARD);
  if (isShowingPermalink) {
    await dismissToStackRoot();
  }
  isShowingPermalink = true;
  navigateToScreen(Screens.PERMALINK, {teamName, postId});
}

/** Gives false, which as a handler of the back key means that the press was not used. */
export function closePermalink(): false {
  isShowingPermalink = false;
  return false;
}
