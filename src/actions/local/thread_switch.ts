import {type ActionResult, localAction} from '@/actions/frame';
import {Events} from '@/constants/events';
import {Navigation} from '@/constants/navigation';
import {Screens} from '@/constants/screens';
import type {ChannelModel} from '@/database/models/channel';
import type {ServerDataOperator} from '@/database/operator/server';
import {getChannelById} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import {isActiveServer} from '@/database/queries/servers';
import {getCurrentTeamId} from '@/database/queries/system';
import {getCurrentUser} from '@/database/queries/user';
import type {Database} from '@/database/records/database';
import {beginChoice} from '@/managers/choice';
import {dismissAllRoutesAndPopToScreen, navigateToRoot, openAboveHome} from '@/managers/navigation/navigate';
import {NavigationStore} from '@/managers/navigation/store';
import {getCurrentThreadId, getOpenThreadIds, setCurrentThreadId} from '@/managers/reading';
import {device} from '@/platform/device';
import {events} from '@/platform/events';

import {addToDraft} from './draft_text';
import {storePlace} from './team_history';

/**
 * Opens a stored thread, and for a notification also its team. Does nothing when the user looks at another server by
 * now: a reply would go there.
 */
export async function switchToThread(
  serverUrl: string,
  rootId: string,
  {isFromNotification = false} = {},
): Promise<ActionResult> {
  if (!(await isActiveServer(serverUrl))) {
    return {};
  }
  const isNewest = beginChoice(rootId, {keepTyped: (text) => addToDraft(serverUrl, rootId, text)});
  const result = await localAction('switchToThread', serverUrl, async ({database, operator}) => {
    const channel = await getChannelOfThread(database, rootId);
    const isOnTop = getCurrentThreadId() === rootId && NavigationStore.getVisibleScreen() === Screens.THREAD;
    if (isOnTop || !isNewest()) {
      return {};
    }
    const changesTeam = channel.teamId !== '' && channel.teamId !== (await getCurrentTeamId(database));
    const isOpen = getOpenThreadIds().includes(rootId) && NavigationStore.isScreenInStack(Screens.THREAD);
    setCurrentThreadId(rootId);

    if (isFromNotification && isOpen) {
      // Only what lies above the thread closes.
      await dismissAllRoutesAndPopToScreen(Screens.THREAD, {rootId, channelName: channel.displayName});
      return {};
    }
    if (isFromNotification) {
      await navigateToRoot();
      await NavigationStore.waitUntilScreenIsTop(Screens.CHANNEL_LIST);
      // Only for a notification: beneath any other thread, the channel stays and shows again once the thread closes.
      if (changesTeam) {
        await showTeam(operator, channel);
      }
    }
    await openAboveHome(Screens.THREAD, {rootId, channelName: channel.displayName});
    events.emit(Events.CLOSE_INPUT_ACCESSORY_VIEW);
    return {};
  });
  if ('error' in result) {
    setCurrentThreadId('');
  }
  return result;
}

async function getChannelOfThread(database: Database, rootId: string) {
  const [user, root] = await Promise.all([getCurrentUser(database), getPostById(database, rootId)]);
  if (!user) {
    throw new Error('User not found');
  }
  if (!root) {
    throw new Error('Post not found');
  }
  const channel = await getChannelById(database, root.channelId);
  if (!channel) {
    throw new Error('Channel not found');
  }
  return channel;
}

/** Makes the thread's team current. On a tablet, its threads take the place of the channel of the other team. */
async function showTeam(operator: ServerDataOperator, {id, teamId}: ChannelModel) {
  const isTablet = device.isTablet();
  await storePlace(operator, {teamId, id: isTablet ? Screens.GLOBAL_THREADS : id}, [], 'switchToThread');
  if (isTablet) {
    events.emit(Navigation.NAVIGATION_HOME, Screens.GLOBAL_THREADS);
  }
}
