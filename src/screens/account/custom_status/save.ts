import type {ActionResult} from '@/actions/frame';
import {changeCustomStatus, ownCustomStatus} from '@/actions/remote/custom_status';
import {CustomStatusDurationEnum} from '@/constants/custom_status';
import type {UserModel} from '@/database/models/user';
import {inZone} from '@/platform/time';
import {serverNow} from '@/utils/server_time';
import {getUserTimezone} from '@/utils/timezone';
import {getActiveCustomStatus, getUserCustomStatus} from '@/utils/user';

import {calculateExpiryTime, emojiOf, isUnchanged, type StatusDraft} from './draft';

type Setting = {serverUrl: string; user: UserModel; isExpirySupported: boolean; locale: string};

/** An empty draft clears the status; an unchanged one sends nothing. */
export async function saveCustomStatus(
  draft: StatusDraft,
  {serverUrl, user, isExpirySupported, locale}: Setting,
): Promise<ActionResult> {
  const emoji = emojiOf(draft);
  if (!emoji) {
    return ownCustomStatus.latest(serverUrl, '', getUserCustomStatus(user))?.emoji
      ? changeCustomStatus(serverUrl, user)
      : {};
  }
  const now = serverNow(serverUrl);
  if (isUnchanged(draft, ownCustomStatus.latest(serverUrl, '', getActiveCustomStatus(user, now)))) {
    return {};
  }
  const end = isExpirySupported
    ? {duration: draft.duration, expires_at: calculateExpiryTime(draft, inZone(now, getUserTimezone(user)), locale)}
    : {duration: CustomStatusDurationEnum.DONT_CLEAR};
  return changeCustomStatus(serverUrl, user, {emoji, text: draft.text.trim(), ...end});
}
