import {firstValueFrom} from 'rxjs';

import {type ActionResult, localAction, orThrow} from '@/actions/frame';
import {setPlaceBehind, switchToChannel} from '@/actions/local/channel_switch';
import {switchToGlobalDrafts, switchToGlobalTactoras, switchToGlobalThreads} from '@/actions/local/team_screen';
import {fetchChannelBindings} from '@/actions/slots';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {Events} from '@/constants/events';
import {isTeamScreen, Screens} from '@/constants/screens';
import {getChannelByName} from '@/database/queries/channel';
import {isActiveServer} from '@/database/queries/servers';
import {getCurrentChannelId, getCurrentTeamId} from '@/database/queries/system';
import {getTeamByName} from '@/database/queries/team';
import {getNthLastChannelFromTeam, getTeamChannelHistory} from '@/database/queries/team_history';
import {beginChoice, openAnswer} from '@/managers/choice';
import {isReadingChannel, whenOpened} from '@/managers/reading';
import {tellingFailure} from '@/managers/snack_bar';
import {device} from '@/platform/device';
import {events} from '@/platform/events';
import {startDetached} from '@/utils/detached';
import {withMark} from '@/utils/promises';

import {fetchChannelBookmarks} from './bookmark';
import {fetchChannelByName, fetchChannelStats} from './channel';
import {markChannelAsRead} from './channel_unread';
import {fetchGroupsForChannelIfConstrained} from './group';
import {fetchPostsForChannel} from './post';
import {openChannelIfNeeded} from './preference';

export type SwitchOptions = {
  teamId?: string;
  skipLastUnread?: boolean;
  /** See `beginChoice`. */
  unasked?: boolean;
  sendsEarly?: boolean;
  groupLabel?: RequestGroupLabel;
};

/**
 * Opens any entry of a team's history: a channel, or the screen of threads, drafts or runs. It never waits for the
 * server. The channel opens on what is stored, and the answers follow.
 *
 * Events and late answers call this too, while the user may look at another server. Then the entry opens once they come
 * back.
 */
export async function switchToChannelById(
  serverUrl: string,
  channelId: string,
  options: SwitchOptions = {},
): Promise<ActionResult> {
  const {teamId} = options;
  if (!(await isActiveServer(serverUrl))) {
    return setPlaceBehind(serverUrl, channelId, teamId);
  }
  switch (channelId) {
    case Screens.GLOBAL_THREADS:
      return switchToGlobalThreads(serverUrl, teamId, options);
    case Screens.GLOBAL_DRAFTS:
      return switchToGlobalDrafts(serverUrl, teamId, undefined, options);
    case Screens.PARTICIPANT_TACTORAS:
      return switchToGlobalTactoras(serverUrl, teamId, options);
    default:
      return openChannel(serverUrl, channelId, options);
  }
}

/** Opens the last visited channel of the current team, once the open one is lost. */
export function switchToLastChannel(serverUrl: string): Promise<ActionResult> {
  return openFromHistory(serverUrl, 0, {unasked: true});
}

/**
 * Opens a channel or screen beside the list, where a tablet always shows something. A screen of the team that was open
 * there stays by itself.
 */
export function fillChannelPane(serverUrl: string): Promise<ActionResult> {
  return localAction(
    'fillChannelPane',
    serverUrl,
    async ({database}) => {
      // A link or a notice may open something here at the same moment.
      const isUndecided = beginChoice(undefined, {unasked: true});
      const teamId = await getCurrentTeamId(database);
      const [last] = await getTeamChannelHistory(database, teamId);
      const next = await getNthLastChannelFromTeam(database, teamId);
      const isThere = (isTeamScreen(last) && last === next) || (await getCurrentChannelId(database)) !== '';
      return next && !isThere && device.isTablet() && isUndecided()
        ? switchToChannelById(serverUrl, next, {unasked: true})
        : {};
    },
    {log: false},
  );
}

export function switchToPenultimateChannel(serverUrl: string): Promise<ActionResult> {
  return openFromHistory(serverUrl, 1);
}

/** Joins nothing: a channel that the user is not in does not open. An unknown team stands for the current one. */
export function switchToChannelByName(serverUrl: string, name: string, teamName?: string): Promise<ActionResult> {
  const find = () =>
    localAction('switchToChannelByName', serverUrl, async ({database}) => {
      const team = teamName ? await getTeamByName(database, teamName) : undefined;
      const teamId = team?.id ?? (await getCurrentTeamId(database));
      const stored = await getChannelByName(database, teamId, name);
      const {channel} = stored ? {channel: stored} : orThrow(await fetchChannelByName(serverUrl, teamId, name));
      return {id: channel.id, teamId};
    });
  return openAnswer(find, ({id, teamId}) => switchToChannelById(serverUrl, id, {teamId}));
}

function openChannel(
  serverUrl: string,
  channelId: string,
  {teamId, groupLabel, ...options}: SwitchOptions,
): Promise<ActionResult> {
  return localAction('switchToChannelById', serverUrl, async () => {
    events.emit(Events.ACTIVE_SCREEN, Screens.CHANNEL);
    // A channel that is open already keeps its messages, and the field in which somebody may be typing.
    const isOpen = isReadingChannel(serverUrl, channelId);
    const result = await withMark(
      () => isOpen || events.emit(Events.CHANNEL_SWITCH, true),
      () =>
        isOpen
          ? events.emit(Events.POST_LIST_SCROLL_TO_BOTTOM, Screens.CHANNEL)
          : events.emit(Events.CHANNEL_SWITCH, false),
      () => {
        startDetached(fetchPostsForChannel(serverUrl, channelId, {groupLabel}), 'Fetching the posts of a channel');
        return tellingFailure(switchToChannel(serverUrl, channelId, teamId, options));
      },
    );
    if ('error' in result) {
      return result;
    }
    if (result.hasOpened) {
      // Started only now, because its reading of the database would delay the switch.
      startDetached(fetchChannelBookmarks(serverUrl, channelId, groupLabel), 'Fetching the bookmarks of a channel');
      startDetached(followUp(serverUrl, channelId, groupLabel), 'Following up on a channel switch');
    }
    return {};
  });
}

async function followUp(serverUrl: string, channelId: string, groupLabel?: RequestGroupLabel) {
  await firstValueFrom(whenOpened());
  await Promise.all([
    openChannelIfNeeded(serverUrl, channelId, groupLabel),
    markChannelAsRead(serverUrl, channelId, {groupLabel}),
    fetchChannelStats(serverUrl, channelId, groupLabel),
    fetchGroupsForChannelIfConstrained(serverUrl, channelId, groupLabel),
    fetchChannelBindings(serverUrl, channelId, groupLabel),
  ]);
}

function openFromHistory(serverUrl: string, position: number, options?: SwitchOptions): Promise<ActionResult> {
  return localAction('openFromHistory', serverUrl, async ({database}) => {
    const entry = await getNthLastChannelFromTeam(database, await getCurrentTeamId(database), position);
    return entry ? switchToChannelById(serverUrl, entry, options) : {};
  });
}
