import {type ActionResult, localAction} from '@/actions/frame';
import {readPostsAhead} from '@/actions/slots';
import {isTeamScreen, Screens} from '@/constants/screens';
import type {MyChannelModel} from '@/database/models/my_channel';
import {getChannelById, getMyChannel} from '@/database/queries/channel';
import {getCurrentTeamId} from '@/database/queries/system';
import {getTeamById} from '@/database/queries/team';
import {beginChoice} from '@/managers/choice';
import {navigateToRoot, openAboveChannelList, showInHome} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';
import {beginOpening, beginReading, isReadingChannel} from '@/managers/reading';
import {isSeen} from '@/managers/security/cover';
import {device} from '@/platform/device';
import {logDebug, logInfo} from '@/utils/log';

import {prepareViewed} from './channel_unread';
import {addToDraft} from './draft_text';
import {prepareCommonSystemValues} from './system';
import {storePlace} from './team_history';

/**
 * Makes the channel the current one and shows it. `teamId` is the team in which a direct or group conversation opens. A
 * channel that was unread keeps its place among the unread ones while it is open, unless `skipLastUnread`. A channel
 * that opens by itself is `unasked`: it closes no screen.
 */
export function switchToChannel(
  serverUrl: string,
  channelId: string,
  teamId?: string,
  {skipLastUnread = false, unasked = false, sendsEarly = true} = {},
): Promise<ActionResult<{hasOpened: boolean}>> {
  const startedAt = Date.now();
  const openBefore = NavigationStore.getScreensInStack();
  const keepTyped = (text: string) => addToDraft(serverUrl, channelId, text);
  const isNewest = beginChoice(channelId, {unasked, sendsEarly, keepTyped});
  return localAction(
    'switchToChannel',
    serverUrl,
    async ({database, operator}) => {
      const [currentTeamId, member, channel] = await Promise.all([
        getCurrentTeamId(database),
        getMyChannel(database, channelId),
        getChannelById(database, channelId),
      ]);
      if (!member || !channel) {
        logDebug('failed to navigate to channel because there was no membership, channel id: ', channelId);
        return {hasOpened: false};
      }
      if (!channel.teamId && teamId && !(await getTeamById(database, teamId))) {
        return {error: `team with id ${teamId} not found`};
      }
      if (!isNewest()) {
        return {hasOpened: false};
      }

      const lastUnreadChannelId = member.isUnread && !skipLastUnread ? channelId : '';
      const isOpen = isReadingChannel(serverUrl, channelId);
      // Nothing may be awaited between this and `prepareViewed`: a message that comes in between would move the line
      // above the new messages.
      if (!isOpen) {
        beginReading(serverUrl, channelId);
        beginOpening();
      }
      // An open channel keeps its line above the new messages, unless the user has just marked messages as unread.
      const changes =
        isOpen && !member.isUnread
          ? []
          : [
              prepareCommonSystemValues(operator, {lastUnreadChannelId}),
              isSeen() ? prepareViewed(serverUrl, member) : prepareUnseenVisit(member),
            ];
      const place = {teamId: channel.teamId || teamId || currentTeamId, id: channelId};
      await storePlace(operator, place, changes, 'switchToChannel');

      readPostsAhead(database, channelId);
      // What the user has opened meanwhile stays: they may be writing there.
      const isStart = !openBefore.includes(Screens.HOME);
      const hasGoneOn =
        unasked || !isNewest() || (!isStart && !openBefore.includes(NavigationStore.getVisibleScreen() ?? ''));
      if (hasGoneOn && !device.isTablet()) {
        openAboveChannelList(Screens.CHANNEL);
      } else {
        await Promise.all([device.isTablet() && !hasGoneOn && navigateToRoot(), showInHome(Screens.CHANNEL)]);
      }
      logInfo('channel switch to', channelId, 'type', channel.type, Date.now() - startedAt, 'ms');
      return {hasOpened: true};
    },
    {logText: `Failed to switch to channelId ${channelId} teamId ${teamId}`},
  );
}

/**
 * For a server that is not shown: notes what it shows once the user comes back to it, a channel or a screen of a team.
 * Nothing counts as viewed.
 */
export function setPlaceBehind(serverUrl: string, id: string, teamId?: string): Promise<ActionResult> {
  return localAction('setPlaceBehind', serverUrl, async ({database, operator}) => {
    const channel = (await getMyChannel(database, id)) && (await getChannelById(database, id));
    if (!channel && !isTeamScreen(id)) {
      return {};
    }
    const place = {teamId: channel?.teamId || teamId || (await getCurrentTeamId(database)), id};
    await storePlace(operator, place, [], 'setPlaceBehind');
    return {};
  });
}

/**
 * For a channel that opens while nobody sees it, behind a gate or another tab of the browser. It stays unread, and gets
 * its line above the new messages.
 */
function prepareUnseenVisit(member: MyChannelModel): MyChannelModel {
  return member.prepareUpdate((row) => {
    row.viewedAt = row.lastViewedAt;
  });
}
