import {useIntl} from 'react-intl';

import {showUnreadChannelsOnly} from '@/actions/local/channel_unread';
import {EmptyUnreadsIllustration} from '@/components/illustrations/channel_list';
import {useServerUrl} from '@/database/server_context';

import {ColumnNotice} from '../column_notice';

export function EmptyUnreads() {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  return (
    <ColumnNotice
      drawing={<EmptyUnreadsIllustration />}
      title={intl.formatMessage({id: 'unreads.empty.title', defaultMessage: 'No more unreads'})}
      message={intl.formatMessage({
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
