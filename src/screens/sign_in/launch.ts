import type {SignInResult} from '@/actions/remote/sign_in';
import {Screens} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {getStartScreen, type LaunchProps} from '@/managers/launch/route';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {ClientConfig} from '@/types/config';

/** How the app was launched. It travels through every sign-in screen to the home, which acts on it. */
export type LaunchData = Partial<Pick<LaunchProps, 'extra' | 'launchError' | 'launchType'>>;

/** What each screen after the server's entry is given, and hands on to the next. */
export type SignInProps = LaunchData & {
  serverUrl: string;
  serverDisplayName: string;
  serverPreauthSecret?: string;
  config: ClientConfig;
  isModal?: boolean;
  /** The first screen of the modal that adds a server. */
  isStackRoot?: boolean;
  theme?: Theme;
};

/** Needs no screen: signing in to a further server rebuilds the form that asked for it. */
export async function goHomeAfterSignIn(
  {error}: SignInResult,
  {extra, launchError, launchType, serverUrl}: SignInProps,
): Promise<void> {
  // After a failed first load nothing is known about teams, and the home offers to try again.
  const screen = error ? Screens.HOME : await getStartScreen(serverUrl);
  navigateToScreen(screen, {extra, launchError: Boolean(launchError || error), launchType, serverUrl}, {replace: true});
}
