import {defineMessage, useIntl} from 'react-intl';

import {SearchIllustration} from '@/components/illustrations/search';
import {isStorageKnownFull} from '@/managers/full_storage';
import {STORAGE_FULL} from '@/utils/errors';

import {EmptyView} from './empty_view';

const CHECK_CONNECTION = defineMessage({
  id: 'load_failed.text',
  defaultMessage: 'Check your connection and try again.',
});

/** Takes the place of a list that could not be loaded, so that it does not look like an empty one. */
export function LoadFailed({onRetry, isOnSidebar}: {onRetry: () => void; isOnSidebar?: boolean}) {
  const intl = useIntl();
  return (
    <EmptyView
      drawing={<SearchIllustration />}
      title={intl.formatMessage({id: 'load_failed.title', defaultMessage: "Couldn't load this list"})}
      text={intl.formatMessage(isStorageKnownFull() ? STORAGE_FULL : CHECK_CONNECTION)}
      isOnSidebar={isOnSidebar}
      button={{text: intl.formatMessage({id: 'loading_error.retry', defaultMessage: 'Retry'}), onPress: onRetry}}
    />
  );
}
