import {useEffect, useRef} from 'react';
import {combineLatest, debounceTime, filter, map, type Observable, switchMap} from 'rxjs';

import {switchToChannelById} from '@/actions/remote/channel_switch';
import {Events} from '@/constants/events';
import {type HomeTab, isTeamScreen, Screens} from '@/constants/screens';
import {getMyChannel} from '@/database/queries/channel';
import {observeCurrentChannelId, observeCurrentTeamId} from '@/database/queries/system';
import {getMyTeamById} from '@/database/queries/team';
import {observeTeamLastChannelId} from '@/database/queries/team_history';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {navigateToHomeTab} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';
import {pageOrigin} from '@/platform/runtime';
import {HOME_TABS} from '@/screens/home/tabs/tabs';
import {startDetached} from '@/utils/detached';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useBackKey} from '@/utils/hooks/use_back_key';

/** A channel or a team's screen, as the team's history names it. */
type PaneContent = {teamId: string; id: string};

/**
 * On a tablet, nothing lies beneath the pane beside the channel list. So Back returns to the tab from which it was
 * opened, such as the search, and in a browser to what the pane has shown before. Escape only closes what lies on top,
 * and does not change the pane.
 */
export function usePaneTrail(): void {
  const {serverUrl, database} = useServer();
  const trail = useRef<PaneContent[]>([]);
  const isReturning = useRef(false);
  const openedFrom = useRef<HomeTab>(undefined);

  useAppEvent(Events.ACTIVE_SCREEN, () => {
    const tab = HOME_TABS.find(({name}) => NavigationStore.isScreenInStack(name))?.name;
    openedFrom.current = tab === Screens.CHANNEL_LIST ? undefined : tab;
  });

  useEffect(() => {
    const subscription = observePaneContent(database).subscribe((content) => {
      const last = trail.current.at(-1);
      if (content.id !== last?.id || content.teamId !== last.teamId) {
        trail.current.push(content);
      }
    });
    return () => subscription.unsubscribe();
  }, [database]);

  async function goBack() {
    isReturning.current = true;
    try {
      do {
        trail.current.pop();
      } while (trail.current.length > 0 && !(await isStillJoined(database, trail.current[trail.current.length - 1])));
      const content = trail.current.at(-1);
      if (content) {
        await switchToChannelById(serverUrl, content.id, {teamId: content.teamId});
      }
    } finally {
      isReturning.current = false;
    }
  }

  useBackKey((isEscape) => {
    if (isEscape || NavigationStore.getFocusedScreen() !== Screens.CHANNEL_LIST) {
      return false;
    }
    if (openedFrom.current) {
      navigateToHomeTab(openedFrom.current);
      openedFrom.current = undefined;
      return true;
    }
    if (!pageOrigin || trail.current.length < 2) {
      return false;
    }
    if (!isReturning.current) {
      startDetached(goBack(), 'Going back in the pane');
    }
    return true;
  });
}

function observePaneContent(database: Database): Observable<PaneContent> {
  const teamId$ = observeCurrentTeamId(database);
  return combineLatest({
    teamId: teamId$,
    channelId: observeCurrentChannelId(database),
    lastVisited: teamId$.pipe(switchMap((teamId) => observeTeamLastChannelId(database, teamId))),
  }).pipe(
    // A single move changes all three values, but one after the other. Only the last state counts.
    debounceTime(0),
    map(({teamId, channelId, lastVisited = ''}) => ({
      teamId,
      id: channelId || (isTeamScreen(lastVisited) ? lastVisited : ''),
    })),
    // While a channel opens, nothing is shown.
    filter(({id}) => id !== ''),
  );
}

/** The user may have left the channel or the team meanwhile. */
async function isStillJoined(database: Database, {teamId, id}: PaneContent): Promise<boolean> {
  return Boolean(await (isTeamScreen(id) ? getMyTeamById(database, teamId) : getMyChannel(database, id)));
}
