import {type AuthenticationSource, PROMPT_AUTH_AFTER} from '@/constants/device_gates';
import {appState, type AppStateName} from '@/platform/app_state';
import {device} from '@/platform/device';
import {exitApp} from '@/platform/runtime';
import {shareEntry} from '@/platform/share_entry';
import {logDebug} from '@/utils/log';

/** 0 while the app is not in the background. */
type ResumeOwner = {backgroundSince: number};

type ResumeOptions = {
  source: AuthenticationSource;

  /** Whether the owner is already asking the user. The system's prompt itself puts the app into the background. */
  isGateOpen: () => boolean;
  authenticate: (expired: boolean) => Promise<unknown>;
};

/** Follows the app's state. When the app returns from the background, the owner authenticates the user. */
export async function handleAppStateResume(
  state: AppStateName,
  owner: ResumeOwner,
  {source, isGateOpen, authenticate}: ResumeOptions,
): Promise<void> {
  if (state === 'background') {
    owner.backgroundSince ||= Date.now();
  }
  if (state !== 'active' || owner.backgroundSince === 0) {
    return;
  }
  const expired = hasExpired(owner.backgroundSince);
  owner.backgroundSince = 0;
  if (isGateOpen()) {
    logDebug(`${source}: Resume ignored, authentication already in progress`);
    return;
  }
  await authenticate(expired);
}

/** A time in the future counts as expired, so that turning the clock back opens no gate. */
export function hasExpired(time: number): boolean {
  const elapsed = Date.now() - time;
  return elapsed >= PROMPT_AUTH_AFTER || elapsed < 0;
}

/** Resolves when the app itself is visible. Gates must not ask in the background or in the share entry. */
export async function waitForMainApp(): Promise<void> {
  while (appState.current() === 'background' || !device.isMainActivity()) {
    await nextChange();
  }
}

/** Closes the app. Its process may live on, so this resolves when the user returns. */
export async function leaveApp(): Promise<void> {
  const left = nextChange();
  exitApp();
  await left;
  await waitForMainApp();
}

function nextChange() {
  return new Promise<void>((resolve) => {
    const subscriptions = [appState.onChange(end), shareEntry.onClose(end)];
    function end() {
      subscriptions.forEach((subscription) => subscription.remove());
      resolve();
    }
  });
}
