import {defineMessages, type MessageDescriptor} from 'react-intl';

import type {ZonedTime} from '@/platform/time';

const MORNING_HOUR = 9;
const [MONDAY, FRIDAY, SATURDAY, SUNDAY] = [1, 5, 6, 7];

const messages = defineMessages({
  tomorrow: {id: 'scheduled_post.picker.tomorrow', defaultMessage: 'Tomorrow at {9amTime}'},
  monday: {id: 'scheduled_post.picker.monday', defaultMessage: 'Monday at {9amTime}'},
  nextMonday: {id: 'scheduled_post.picker.next_monday', defaultMessage: 'Next Monday at {9amTime}'},
});

export type QuickTime = {option: string; label: MessageDescriptor; time: ZonedTime};

/** The mornings of the next working day and of the next week. */
export function quickTimesOf(now: ZonedTime): QuickTime[] {
  const tomorrow = {
    option: 'scheduledPostOptionTomorrow',
    label: messages.tomorrow,
    time: now.plusDays(1).atHour(MORNING_HOUR),
  };
  const time = now.startOfIsoWeek().plusWeeks(1).atHour(MORNING_HOUR);
  const monday = {option: 'scheduledPostOptionMonday', label: messages.monday, time};
  switch (now.isoWeekday) {
    case MONDAY:
      return [tomorrow, {option: 'scheduledPostOptionNextMonday', label: messages.nextMonday, time}];
    case FRIDAY:
    case SATURDAY:
      return [monday];
    case SUNDAY:
      return [tomorrow];
    default:
      return [tomorrow, monday];
  }
}
