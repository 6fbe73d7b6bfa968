import type {SignInResult} from '@/actions/remote/sign_in';
import {Screens} from '@/constants/screens';
import {getStartScreen, launchBeforeSignIn} from '@/managers/launch/route';
import {navigateToScreen} from '@/managers/navigation/navigate';
import type {SignInProps} from '@/managers/navigation/screen_props';

/** A function and not a hook, because signing in to a further server mounts the calling form anew. */
export async function goHomeAfterSignIn(
  {error}: SignInResult,
  {extra, launchError, launchType, serverUrl}: SignInProps,
): Promise<void> {
  launchBeforeSignIn.set(undefined);
  // After a failed first load nothing is known about teams, and the home offers to try again.
  const screen = error ? Screens.HOME : await getStartScreen(serverUrl);
  navigateToScreen(screen, {extra, launchError: Boolean(launchError || error), launchType, serverUrl}, {replace: true});
}
