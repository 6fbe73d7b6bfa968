import type {IntlShape} from 'react-intl';

/**
 * The name for a screen reader. It says what others see from the bold type and the badge: that the row is unread, and
 * how many messages are new.
 */
export function spokenName(intl: IntlShape, name: string, isUnread: boolean, count: number): string {
  if (count > 0) {
    return intl.formatMessage(
      {id: 'channel_list.name_with_count', defaultMessage: '{name}, {count, number} new'},
      {name, count},
    );
  }
  return isUnread
    ? intl.formatMessage({id: 'channel_list.name_unread', defaultMessage: '{name}, unread'}, {name})
    : name;
}
