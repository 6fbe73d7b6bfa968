import {useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {logout} from '@/actions/remote/session';
import type {SwipeAction} from '@/components/swipe_row/option';
import {Events} from '@/constants/events';
import type {ServersModel} from '@/database/models/app/servers';
import {useClose} from '@/managers/navigation/back';
import {afterSheet, dismissBottomSheet} from '@/managers/navigation/sheet';
import {alertServerLogout, alertServerRemove} from '@/managers/session/server_alerts';
import {editServer, loginToServer} from '@/managers/session/server_screens';
import {switchToServerAndLogin} from '@/managers/session/switching';
import {events} from '@/platform/events';
import {isLight} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {startDetached} from '@/utils/detached';

import {enterServer} from './enter_server';

const messages = defineMessages({
  edit: {id: 'servers.edit', defaultMessage: 'Edit'},
  login: {id: 'servers.login', defaultMessage: 'Log in'},
  logout: {id: 'servers.logout', defaultMessage: 'Log out'},
  remove: {id: 'servers.remove', defaultMessage: 'Remove'},
});

const BEHIND_LIGHT_LETTERS = {edit: '#5F6875', logout: '#B85E1A'};
const BEHIND_DARK_LETTERS = {edit: '#9AA8B5', logout: '#F58B00'};

/** Reveals the actions of one server's row and hides those of all others. Without an address, all are hidden. */
export function showActionsOf(serverUrl = ''): void {
  events.emit(Events.SWIPEABLE, serverUrl);
}

/** What a press on a server's row does, and the actions behind the row. */
export function useServerActions({id, url, displayName, lastActiveAt}: ServersModel, isActive: boolean) {
  const intl = useIntl();
  const theme = useTheme();
  const [switching, setSwitching] = useState(false);
  const isSignedIn = lastActiveAt > 0;
  const close = useClose();

  function enter() {
    showActionsOf();
    if (isActive) {
      startDetached(dismissBottomSheet(), 'Closing the list of servers');
    } else if (!switching) {
      setSwitching(true);
      startDetached(isSignedIn ? enterServer(url) : logIn(), 'Entering a server');
    }
  }

  function logIn() {
    return switchToServerAndLogin(url, intl, async (settings) => {
      setSwitching(false);
      if ((await close()) && settings) {
        loginToServer(theme, url, displayName, settings.config);
      }
    });
  }

  function edit() {
    showActionsOf();
    editServer(id);
  }

  async function remove() {
    if (await alertServerRemove(displayName, intl)) {
      await afterSheet(() => logout(url, intl, {skipServerLogout: !isSignedIn, removeServer: true}));
    }
  }

  async function logOut() {
    if (!(await alertServerLogout(displayName, intl))) {
      return;
    }
    showActionsOf();
    if (isActive) {
      await dismissBottomSheet();
    }
    await logout(url, intl);
  }

  const colors = isLight(theme.buttonColor) ? BEHIND_LIGHT_LETTERS : BEHIND_DARK_LETTERS;
  const actions: SwipeAction[] = [
    {
      icon: 'pencil-outline',
      text: intl.formatMessage(messages.edit),
      color: colors.edit,
      onPress: edit,
    },
    {
      icon: 'trash-can-outline',
      text: intl.formatMessage(messages.remove),
      color: theme.dndIndicator,
      onPress: remove,
    },
    isSignedIn
      ? {
          icon: 'logout-variant',
          text: intl.formatMessage(messages.logout),
          color: colors.logout,
          onPress: logOut,
        }
      : {
          icon: 'exit-to-app',
          text: intl.formatMessage(messages.login),
          color: theme.sidebarTextActiveBorder,
          onPress: enter,
        },
  ];
  return {switching, enter, actions};
}
