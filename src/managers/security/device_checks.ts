import type {AuthenticationSource} from '@/constants/device_gates';
import {
  authenticate,
  type AuthenticateOptions,
  AuthenticationOutcome,
  getAuthenticationOutcome,
  isRooted,
  probeDeviceSecured,
} from '@/platform/device_gates';
import {getFullErrorMessage} from '@/utils/errors';
import {getIntlShape} from '@/utils/intl';
import {logDebug, logError} from '@/utils/log';

import {messages} from './messages';

export type Attempt = 'success' | 'failed' | 'interrupted' | 'notSecured';

/** Asks once for the device's fingerprint or passcode, in the name of `vendor`. */
export async function runAuthenticationAttempt(
  source: AuthenticationSource,
  vendor: string,
  options: Pick<AuthenticateOptions, 'supressEnterPassword' | 'blurOnAuthenticate'>,
): Promise<Attempt> {
  const probe = await probeDeviceSecured(source);
  if (probe !== 'secured') {
    return probe;
  }
  try {
    await authenticate({
      reason: getIntlShape().formatMessage(messages.securedBy, {vendor}),
      fallback: true,
      ...options,
    });
    return 'success';
  } catch (error) {
    const outcome = getAuthenticationOutcome(error);
    logDebug(`${source}: Authentication attempt did not succeed`, {outcome, reason: getFullErrorMessage(error)});
    return outcome === AuthenticationOutcome.Failed ? 'failed' : 'interrupted';
  }
}

/** When the detection fails, the device counts as not rooted. */
export function isDeviceRooted(): Promise<boolean> {
  return isRooted().catch((error: unknown) => {
    logError('Could not tell whether the device is rooted', error);
    return false;
  });
}
