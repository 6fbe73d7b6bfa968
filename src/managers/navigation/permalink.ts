import {type ActionResult, localAction} from '@/actions/frame';
import {DeepLink} from '@/constants/deep_links';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {getCurrentTeam} from '@/database/queries/team';
import {events} from '@/platform/events';
import {dropSecondPress} from '@/platform/focus';

import {navigateToScreen} from './navigate';
import {NavigationStore} from './store';

/** Shows a post among its neighbours. A link that names no team of its own means the current one. */
export function showPermalink(serverUrl: string, teamName: string, postId: string): Promise<ActionResult> {
  dropSecondPress();
  return localAction(
    'showPermalink',
    serverUrl,
    async ({database}) => {
      const currentTeam = !teamName || teamName === DeepLink.Redirect ? await getCurrentTeam(database) : undefined;
      displayPermalink(currentTeam?.name ?? teamName, postId);
      return {};
    },
    {log: false},
  );
}

/** Takes the place of an open permalink, so that they never lie on one another. */
function displayPermalink(teamName: string, postId: string): void {
  events.emit(Events.BLUR_AND_DISMISS_KEYBOARD);
  const replace = NavigationStore.getFocusedScreen() === Screens.PERMALINK;
  navigateToScreen(Screens.PERMALINK, {teamName, postId}, {replace});
}
