import {type ActionResult, localAction, remoteAction} from '@/actions/frame';
import {switchToChannel} from '@/actions/local/channel';
import {markChannelAsViewed} from '@/actions/local/channel_unread';
import {switchToGlobalDrafts} from '@/actions/local/draft_switch';
import {enterTeamScreen} from '@/actions/local/team_screen';
import {switchToGlobalThreads} from '@/actions/local/thread_switch';
import {refreshBindings} from '@/actions/slots';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {getChannelByName} from '@/database/queries/channel';
import {getCurrentTeamId} from '@/database/queries/system';
import {getTeamByName} from '@/database/queries/team';
import {getNthLastChannelFromTeam} from '@/database/queries/team_history';
import {showInHome} from '@/managers/navigation/navigate';
import {isCovered} from '@/managers/security/cover';
import {events} from '@/platform/events';
import {startDetached} from '@/utils/detached';

import {fetchChannelBookmarks} from './bookmark';
import {fetchChannelByName, fetchChannelStats} from './channel';
import {fetchGroupsForChannelIfConstrained} from './group';
import {fetchPostsForChannel} from './post';
import {openChannelIfNeeded} from './preference';

/**
 * Opens any entry of a team's history: a channel, or the screen of threads, drafts or runs.
 * It never waits for the server. The channel opens on what is stored, and the answers follow.
 */
export function switchToChannelById(
  serverUrl: string,
  channelId: string,
  teamId?: string,
  skipLastUnread = false,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult> {
  switch (channelId) {
    case Screens.GLOBAL_THREADS:
      return switchToGlobalThreads(serverUrl, teamId);
    case Screens.GLOBAL_DRAFTS:
      return switchToGlobalDrafts(serverUrl, teamId);
    case Screens.PARTICIPANT_TACTORAS:
      return openRuns(serverUrl, teamId);
    default:
      return openChannel(serverUrl, channelId, teamId, skipLastUnread, groupLabel);
  }
}

/** In the current team unless another is given. */
export function switchToLastChannel(serverUrl: string, teamId?: string): Promise<ActionResult> {
  return openFromHistory(serverUrl, 0, teamId);
}

export function switchToPenultimateChannel(serverUrl: string, teamId?: string): Promise<ActionResult> {
  return openFromHistory(serverUrl, 1, teamId);
}

/** Joins nothing: a channel that the user is not in does not open. An unknown team stands for the current one. */
export function switchToChannelByName(serverUrl: string, name: string, teamName?: string): Promise<ActionResult> {
  return remoteAction('switchToChannelByName', serverUrl, async ({database}) => {
    const team = teamName ? await getTeamByName(database, teamName) : undefined;
    const teamId = team?.id ?? (await getCurrentTeamId(database));
    const stored = await getChannelByName(database, teamId, name);
    const found = stored ? {channel: stored} : await fetchChannelByName(serverUrl, teamId, name, true);
    return 'error' in found ? found : switchToChannelById(serverUrl, found.channel.id, teamId);
  });
}

/** Tells the server that the user is looking at the channel. Nobody is, while a gate covers the app. */
export function markChannelAsRead(
  serverUrl: string,
  channelId: string,
  updateLocal = false,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult> {
  return remoteAction(
    'markChannelAsRead',
    serverUrl,
    async ({client}) => {
      if (isCovered.get()) {
        return {};
      }
      await client.viewMyChannel(channelId, undefined, groupLabel);
      if (updateLocal) {
        await markChannelAsViewed(serverUrl, channelId, true);
      }
      return {};
    },
    {logoutCheck: 'off'},
  );
}

/** Tells the server that the user is looking at no channel, so that it sends notifications for all again. */
export function unsetActiveChannelOnServer(serverUrl: string): Promise<ActionResult> {
  return remoteAction(
    'unsetActiveChannelOnServer',
    serverUrl,
    async ({client}) => {
      await client.viewMyChannel('');
      return {};
    },
    {logoutCheck: 'off'},
  );
}

function openRuns(serverUrl: string, teamId?: string): Promise<ActionResult> {
  return localAction('openRuns', serverUrl, async ({operator}) => {
    await operator.batchRecords(await enterTeamScreen(operator, Screens.PARTICIPANT_TACTORAS, teamId), 'openRuns');
    await showInHome(Screens.PARTICIPANT_TACTORAS);
    return {};
  });
}

function openChannel(
  serverUrl: string,
  channelId: string,
  teamId: string | undefined,
  skipLastUnread: boolean,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult> {
  return localAction('switchToChannelById', serverUrl, async () => {
    events.emit(Events.BLUR_AND_DISMISS_KEYBOARD);
    events.emit(Events.CHANNEL_SWITCH, true);
    const content = [
      fetchPostsForChannel(serverUrl, channelId, false, false, groupLabel),
      fetchChannelBookmarks(serverUrl, channelId, false, groupLabel),
    ];
    startDetached(Promise.all(content), 'Fetching the content of a channel');

    await switchToChannel(serverUrl, channelId, teamId, skipLastUnread);

    const followUps = [
      openChannelIfNeeded(serverUrl, channelId, groupLabel),
      markChannelAsRead(serverUrl, channelId, false, groupLabel),
      fetchChannelStats(serverUrl, channelId, false, groupLabel),
      fetchGroupsForChannelIfConstrained(serverUrl, channelId, false, groupLabel),
      refreshBindings(serverUrl, channelId, groupLabel),
    ];
    startDetached(Promise.all(followUps), 'Following up on a channel switch');
    events.emit(Events.CHANNEL_SWITCH, false);
    return {};
  });
}

function openFromHistory(serverUrl: string, position: number, teamId?: string): Promise<ActionResult> {
  return localAction('openFromHistory', serverUrl, async ({database}) => {
    const entry = await getNthLastChannelFromTeam(database, teamId || (await getCurrentTeamId(database)), position);
    return entry ? switchToChannelById(serverUrl, entry) : {};
  });
}
