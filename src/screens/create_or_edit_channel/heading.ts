import type {IntlShape} from 'react-intl';

export function channelFormTitle({title}: {title?: string}, intl: IntlShape): string {
  return title ?? intl.formatMessage({id: 'mobile.create_channel.title', defaultMessage: 'New channel'});
}
