import {CUSTOM_STATUS_TIME_PICKER_INTERVALS_IN_MINUTES, CustomStatusDurationEnum} from '@/constants/custom_status';
import type {ZonedTime} from '@/platform/time';
import type {UserCustomStatus} from '@/types/user';
import {getRoundedTime} from '@/utils/time';

const {DONT_CLEAR, THIRTY_MINUTES, ONE_HOUR, FOUR_HOURS, TODAY, THIS_WEEK, DATE_AND_TIME} = CustomStatusDurationEnum;

const DEFAULT_EMOJI = 'speech_balloon';

/** A status while it is edited. `expiresAt` is ISO 8601, and counts only for a custom date and time. */
export type StatusDraft = {emoji: string; text: string; duration: string; expiresAt: string};

export const NO_STATUS = {emoji: '', text: '', duration: TODAY};

export function draftOf(status: UserCustomStatus | undefined, now: ZonedTime): StatusDraft {
  const customExpiry = status?.duration === DATE_AND_TIME && status.expires_at;
  return {
    ...(status ? contentOf(status) : NO_STATUS),
    expiresAt: customExpiry || getRoundedTime(now, CUSTOM_STATUS_TIME_PICKER_INTERVALS_IN_MINUTES).toIsoUtc(),
  };
}

export function contentOf({emoji = '', text = '', duration = DONT_CLEAR}: UserCustomStatus) {
  return {emoji, text, duration};
}

/** The emoji that is shown. A text without one gets a speech balloon, so only an empty draft has none. */
export function emojiOf({emoji, text}: StatusDraft): string {
  return emoji || (text && DEFAULT_EMOJI);
}

export function isUnchanged(draft: StatusDraft, status?: UserCustomStatus): boolean {
  const {emoji, text, duration} = contentOf(status ?? {});
  const hasSameEnd =
    draft.duration === duration && (duration !== DATE_AND_TIME || draft.expiresAt === status?.expires_at);
  return draft.emoji === emoji && draft.text === text && hasSameEnd;
}

/** ISO 8601, or '' for a status that stays. */
export function calculateExpiryTime({duration, expiresAt}: StatusDraft, now: ZonedTime, locale: string): string {
  switch (duration) {
    case THIRTY_MINUTES:
      return now.plusMinutes(30).cutToMinute().toIsoUtc();
    case ONE_HOUR:
      return now.plusHours(1).cutToMinute().toIsoUtc();
    case FOUR_HOURS:
      return now.plusHours(4).cutToMinute().toIsoUtc();
    case TODAY:
      return now.endOfDay().toIsoUtc();
    case THIS_WEEK:
      return now.endOfWeek(locale).toIsoUtc();
    case DATE_AND_TIME:
      return expiresAt;
    default:
      return '';
  }
}
