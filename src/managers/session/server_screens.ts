import {Launch} from '@/constants/launch';
import {Screens} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {openDatabases} from '@/database/manager/open_databases';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {ClientConfig} from '@/types/config';
import type {ParsedDeepLink} from '@/utils/deep_links';
import {loginOptions} from '@/utils/login_options';

const AS_MODAL = {isModal: true, isStackRoot: true};

export function addNewServer(theme: Theme, serverUrl?: string, displayName?: string, link?: ParsedDeepLink): void {
  const launchType = link ? Launch.AddServerFromDeepLink : Launch.AddServer;
  navigateToScreen(Screens.SERVER, {displayName, launchType, serverUrl, theme, extra: link, ...AS_MODAL});
}

/**
 * Opens the sign-in of a listed server, or its single sign-on where that is the only way in. While no server is signed
 * in, it opens above the form for one, since no modal is drawn then.
 */
export function loginToServer(theme: Theme, serverUrl: string, serverDisplayName: string, config: ClientConfig): void {
  const {enabledSSOs, hasLoginForm, numberSSOs} = loginOptions(config);
  const launchType = Launch.AddServer;
  const props = {
    config,
    launchType,
    serverDisplayName,
    serverUrl,
    theme,
    ...(openDatabases.serverDatabases.size > 0 && AS_MODAL),
  };
  if (!hasLoginForm && numberSSOs === 1) {
    navigateToScreen(Screens.SSO, {...props, ssoType: enabledSSOs[0]});
  } else {
    navigateToScreen(Screens.LOGIN, props);
  }
}

export function editServer(serverId: string): void {
  navigateToScreen(Screens.EDIT_SERVER, {serverId});
}
