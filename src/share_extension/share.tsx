import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';

import {EmptyView} from '@/components/states/empty_view';
import {LoadingView} from '@/components/states/loading';
import {useObserved} from '@/database/hooks';
import {useBackKey} from '@/utils/hooks/use_back_key';

import {Composition, type ShareProps} from './composition';
import {closeShare, useOpenShare} from './open_share';
import {SharePage} from './page';
import {observeTargets} from './targets';

const notices = {
  unreadable: defineMessages({
    title: {id: 'share_extension.unreadable.title', defaultMessage: 'This cannot be shared'},
    text: {
      id: 'share_extension.unreadable.description',
      defaultMessage:
        'The other app has handed over nothing that can be posted. Try to send it as another kind of file.',
    },
  }),
  noServers: defineMessages({
    title: {id: 'extension.no_servers.title', defaultMessage: 'Not connected to any servers'},
    text: {
      id: 'extension.no_servers.description',
      defaultMessage: "To share content, you'll need to be logged in to a Tavrinelle server.",
    },
  }),
  closedServers: defineMessages({
    title: {id: 'extension.zero_persistence_servers.title', defaultMessage: 'Sharing unavailable'},
    text: {
      id: 'extension.zero_persistence_servers.description',
      defaultMessage: 'Sharing is unavailable because this server is configured in zero persistence mode.',
    },
  }),
  noChannels: defineMessages({
    title: {id: 'extension.no_memberships.title', defaultMessage: 'Not a member of any team yet'},
    text: {
      id: 'extension.no_memberships.description',
      defaultMessage: "To share content, you'll need to be a member of a team on a Tavrinelle server.",
    },
  }),
};

/** One share, from its arrival to the press that sends it. */
export function Share() {
  const {share, change} = useOpenShare();
  useBackKey(() => closeShare());
  if (!share) {
    return (
      <SharePage>
        <LoadingView />
      </SharePage>
    );
  }
  return share === 'unreadable' ? <Notice {...notices.unreadable} /> : <ReadShare share={share} onChange={change} />;
}

function ReadShare({share, onChange}: ShareProps) {
  const targets = useObserved(observeTargets, []);
  if (!targets) {
    return <SharePage />;
  }
  const openTargets = targets.filter(({isClosed}) => !isClosed);
  // A synchronisation can take all channels away for a moment, in which the form and its keyboard stay.
  if (openTargets.some(({hasChannels}) => hasChannels || share.place)) {
    return <Composition share={share} onChange={onChange} targets={targets} />;
  }
  if (openTargets.length > 0) {
    return <Notice {...notices.noChannels} />;
  }
  return <Notice {...(targets.length > 0 ? notices.closedServers : notices.noServers)} />;
}

function Notice({title, text}: Record<'title' | 'text', MessageDescriptor>) {
  const intl = useIntl();
  return (
    <SharePage>
      <EmptyView drawing={null} title={intl.formatMessage(title)} text={intl.formatMessage(text)} />
    </SharePage>
  );
}
