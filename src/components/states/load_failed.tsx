import {useIntl} from 'react-intl';

import {SearchIllustration} from '@/components/illustrations/search';

import {EmptyView} from './empty_view';

/** Stands in the place of a list that the server did not give, which must not pass for an empty one. */
export function LoadFailed({onRetry, isOnSidebar}: {onRetry: () => void; isOnSidebar?: boolean}) {
  const intl = useIntl();
  return (
    <EmptyView
      drawing={<SearchIllustration />}
      title={intl.formatMessage({id: 'load_failed.title', defaultMessage: "Couldn't load this list"})}
      text={intl.formatMessage({id: 'load_failed.text', defaultMessage: 'Check your connection and try again.'})}
      isOnSidebar={isOnSidebar}
      button={{text: intl.formatMessage({id: 'loading_error.retry', defaultMessage: 'Retry'}), onPress: onRetry}}
    />
  );
}
