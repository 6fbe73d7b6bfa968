import {useIntl} from 'react-intl';

import {showUnreadChannelsOnly} from '@/actions/local/channel_unread';
import {EmptyUnreadsIllustration} from '@/components/illustrations/channel_list';
import {EmptyView} from '@/components/states/empty_view';
import {useServerUrl} from '@/database/server_context';

export function EmptyUnreads() {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  return (
    <EmptyView
      isOnSidebar
      drawing={<EmptyUnreadsIllustration />}
      title={intl.formatMessage({id: 'unreads.empty.title', defaultMessage: 'No more unreads'})}
      text={intl.formatMessage({
        id: 'unreads.empty.paragraph',
        defaultMessage: 'Turn off the unread filter to show all your channels.',
      })}
      button={{
        text: intl.formatMessage({id: 'unreads.empty.show_all', defaultMessage: 'Show all'}),
        emphasis: 'tertiary',
        onPress: () => showUnreadChannelsOnly(serverUrl, false),
      }}
    />
  );
}
