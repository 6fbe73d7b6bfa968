import {useIntl} from 'react-intl';

import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {beginChoice} from '@/managers/choice';
import {
  alertChannelArchived,
  alertChannelLeft,
  alertChannelRemove,
  alertTeamRemove,
} from '@/managers/navigation/membership_alerts';
import {navigateToRoot, navigateToScreen} from '@/managers/navigation/navigate';
import type {LaunchProps} from '@/managers/navigation/screen_props';
import {NavigationStore} from '@/managers/navigation/store';
import {notificationError} from '@/managers/notifications/errors';
import {keyboard} from '@/platform/keyboard';
import {startDetached} from '@/utils/detached';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useListener} from '@/utils/hooks/use_listener';

import {useExitOnBack} from './exit';
import {useLaunch} from './launch';
import {useSessionUpkeep} from './upkeep';
import {useWarmUp} from './warm_up';

/** Everything that runs for as long as the home is open, whichever screen lies above it. */
export function useHomeScreenEffects(launch: Partial<LaunchProps>): void {
  useHomeAlerts();
  useFindChannelsKey();
  useExitOnBack();
  useSessionUpkeep();
  useLaunch(launch);
  useWarmUp();
}

function useHomeAlerts() {
  const intl = useIntl();
  useAppEvent(Events.CHANNEL_ARCHIVED, (name) => alertChannelArchived(name, intl));
  useAppEvent(Events.CRT_TOGGLED, (isActiveServer) => {
    // The settings stay open, because the user has mostly just made this change there. So does a thread, because
    // somebody who is writing in it would type on into the channel.
    const canStay = [Screens.SETTINGS, Screens.THREAD].some((screen) => NavigationStore.isScreenInStack(screen));
    if (isActiveServer && !canStay) {
      startDetached(navigateToRoot(), 'Going home');
    }
  });
  useAppEvent(Events.LEAVE_CHANNEL, (name) => alertChannelRemove(name, intl));
  useAppEvent(Events.LEFT_CHANNEL, (name) => alertChannelLeft(name, intl));
  useAppEvent(Events.LEAVE_TEAM, (name) => alertTeamRemove(name, intl));
  useAppEvent(Events.NOTIFICATION_ERROR, (kind) => notificationError(intl, kind));
}

function useFindChannelsKey() {
  useListener(keyboard.onKeyCommand, (command) => {
    if (command === 'find-channels') {
      // A channel that was chosen in this screen a moment ago may still be opening, and would close the screen again.
      beginChoice();
      navigateToScreen(Screens.FIND_CHANNELS, {}, {replace: NavigationStore.isScreenInStack(Screens.FIND_CHANNELS)});
    }
  });
}
