import {useIntl} from 'react-intl';

import {NotBuiltNotice} from '@/components/not_built_yet';

// Not built yet.
export function GlobalDraftsAndScheduledPosts(_props: {isTabletView?: boolean}) {
  return <NotBuiltNotice title={useIntl().formatMessage({id: 'drafts', defaultMessage: 'Drafts'})} />;
}
