import type {IntlShape} from 'react-intl';

/** A name with what weight and badge tell the eye, for a screen reader. */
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
