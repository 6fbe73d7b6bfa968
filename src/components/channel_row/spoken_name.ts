import type {IntlShape} from 'react-intl';

/** The name for a screen reader, with the unread state and the count that others see from its weight and badge. */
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
