import {useEffect, useState} from 'react';
import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';

import {EmptyView} from '@/components/states/empty_view';
import {LoadingView} from '@/components/states/loading';
import {useObserved} from '@/database/hooks';
import {openServersOnce} from '@/managers/launch/lifecycle';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {shareEntry} from '@/platform/share_entry';
import {startDetached} from '@/utils/detached';
import {useBackKey} from '@/utils/hooks/use_back_key';
import {logError, logWarning} from '@/utils/log';

import {Composition} from './composition';
import {contentOf, type SharedContent} from './content';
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

/** One share, from its arrival to the press that posts it. */
export function Share() {
  const content = useSharedContent();
  useBackKey(() => {
    shareEntry.close(null);
    return true;
  });
  if (!content) {
    return (
      <SharePage>
        <LoadingView />
      </SharePage>
    );
  }
  return content === 'unreadable' ? <Notice {...notices.unreadable} /> : <ReadShare content={content} />;
}

function ReadShare({content}: {content: SharedContent}) {
  const targets = useObserved(observeTargets, []);
  if (!targets) {
    return <SharePage />;
  }
  const openTargets = targets.filter(({isClosed}) => !isClosed);
  if (openTargets.some(({hasChannels}) => hasChannels)) {
    return <Composition content={content} targets={targets} />;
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

function useSharedContent(): SharedContent | 'unreadable' | undefined {
  const [content, setContent] = useState<SharedContent | 'unreadable'>();
  useEffect(() => {
    let isOpen = true;
    const show = (read: SharedContent | 'unreadable') => isOpen && setContent(read);
    // The time until the first channel says nothing about the app when somebody shares.
    PerformanceMetricsManager.skipLoadMetric();
    startDetached(readShare().then(show), 'Reading the share');
    return () => {
      isOpen = false;
    };
  }, []);
  return content;
}

async function readShare(): Promise<SharedContent | 'unreadable'> {
  await openServersOnce().catch((error: unknown) => logError('Sharing without the servers', error));
  try {
    return contentOf(await shareEntry.getSharedData());
  } catch (error) {
    logWarning('The share could not be read', error);
    return 'unreadable';
  }
}
