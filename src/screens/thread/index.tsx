import {useEffect, useEffectEvent, useRef, useState} from 'react';
import {defineMessages, type IntlShape, useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';
import {useSafeAreaInsets} from 'react-native-safe-area-context';

import type {DraftPlace} from '@/actions/local/draft_change';
import {markReplyOfDeletedThread} from '@/actions/local/draft_text';
import {removeLastViewedThreadIdAndServer, storeLastViewedThreadIdAndServer} from '@/actions/local/global';
import {deletions} from '@/actions/remote/post_change';
import {Header} from '@/components/header/header';
import {RoundedHeaderContext} from '@/components/header/rounded_header_context';
import {useOutageWarning} from '@/components/use_outage';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getChannelById} from '@/database/queries/channel';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observePost} from '@/database/queries/post';
import {useServer} from '@/database/server_context';
import {useClose} from '@/managers/navigation/back';
import {navigateBack} from '@/managers/navigation/navigate';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {NavigationStore} from '@/managers/navigation/store';
import {enterThread, getCurrentThreadId, useCurrentThreadId} from '@/managers/reading';
import {showAlert} from '@/platform/alerts';
import {useIsOnTop} from '@/platform/router';
import {startDetached} from '@/utils/detached';

import {ThreadContent} from './content';
import {ThreadFollow} from './follow';

const messages = defineMessages({
  deleted: {id: 'threads.deleted', defaultMessage: 'Original Message Deleted'},
  deletedButKept: {
    id: 'snack.bar.thread_deleted',
    defaultMessage: 'The message that you replied to was deleted. Your reply is kept in your drafts.',
  },
});

/** A post with its replies, and the composer for one more. */
export function Thread({rootId: givenRootId, channelName, title}: PropsOf<typeof Screens.THREAD>) {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const {left, right, bottom} = useSafeAreaInsets();
  const [firstCurrentId] = useState(getCurrentThreadId);
  const rootId = givenRootId || firstCurrentId;
  const rootPost = useObserved(() => observePost(database, rootId), [database, rootId]);
  const isCRTEnabled = useObserved(() => observeIsCRTEnabled(database), [database]) ?? false;
  // A link in this thread can open another one above it.
  const isOnTop = useIsOnTop();
  const warning = useOutageWarning();
  const [height, setHeight] = useState(0);

  useEffect(() => enterThread(rootId), [rootId]);
  useOpenAtNextStart(rootId, isCRTEnabled);
  // A message that the user deletes here is noted in `deletions`, and then removed from the database altogether.
  const isDeletedElsewhere = Boolean(rootPost?.deleteAt) && !deletions.latest(serverUrl, rootId, false);
  useLeavingWithRoot(rootPost?.deleteAt === 0 ? rootPost.channelId : undefined, isOnTop, (channelId) =>
    tellWhy(intl, {serverUrl, channelId, rootId}, {isDeletedElsewhere}),
  );

  return (
    <>
      <Header
        title={title || intl.formatMessage({id: 'thread.header.thread', defaultMessage: 'Thread'})}
        subtitle={
          channelName &&
          intl.formatMessage({id: 'thread.header.thread_in', defaultMessage: 'in {channelName}'}, {channelName})
        }
        warning={warning}
        onBackPress={navigateBack}
        rightComponent={isCRTEnabled && rootId !== '' && <ThreadFollow threadId={rootId} />}
      />
      <View
        style={[styles.screen, {marginLeft: left, marginRight: right, paddingBottom: bottom}]}
        onLayout={({nativeEvent}) => setHeight(nativeEvent.layout.height)}
        testID='thread.screen'
      >
        <RoundedHeaderContext />
        {rootPost && <ThreadContent key={rootId} rootPost={rootPost} containerHeight={height} enabled={isOnTop} />}
      </View>
    </>
  );
}

function useOpenAtNextStart(rootId: string, isCRTEnabled: boolean) {
  const isCurrent = useCurrentThreadId() === rootId;
  useEffect(() => {
    const base = NavigationStore.getScreensInStack().at(1);
    if (isCRTEnabled && isCurrent && (base === Screens.HOME || base === Screens.GLOBAL_THREADS)) {
      startDetached(storeLastViewedThreadIdAndServer(rootId), 'Noting the open thread');
    }
  }, [rootId, isCRTEnabled, isCurrent]);
  useEffect(
    () =>
      isCRTEnabled ? () => startDetached(removeLastViewedThreadIdAndServer(), 'Noting the closed thread') : undefined,
    [rootId, isCRTEnabled],
  );
}

/** Leaves the thread when its root post is gone, unless the user has just done so. Under a sheet, this waits. */
function useLeavingWithRoot(
  channelId: string | undefined,
  isOnTop: boolean,
  onLeave: (channelId: string) => Promise<void>,
) {
  const lastChannelId = useRef<string>(undefined);
  const close = useClose();
  const leave = useEffectEvent(async (left: string) => {
    await onLeave(left);
    await close();
  });
  useEffect(() => {
    const left = lastChannelId.current;
    if (channelId) {
      lastChannelId.current = channelId;
    } else if (left && isOnTop) {
      lastChannelId.current = undefined;
      startDetached(leave(left), 'Leaving a deleted thread');
    }
  }, [channelId, isOnTop]);
}

/**
 * Tells why the thread closes, unless it has gone with its channel, whose loss is told. A notice would go with the
 * screen, and the user would type on into the channel.
 */
async function tellWhy(intl: IntlShape, place: DraftPlace, {isDeletedElsewhere}: {isDeletedElsewhere: boolean}) {
  const {database} = getServerDatabaseAndOperator(place.serverUrl);
  if (!(await getChannelById(database, place.channelId))) {
    return;
  }
  const isReplyKept = await markReplyOfDeletedThread(place);
  if (isReplyKept || isDeletedElsewhere) {
    const text = intl.formatMessage(isReplyKept ? messages.deletedButKept : messages.deleted);
    showAlert('', text, undefined, {opens: 'atOnce'});
  }
}

const styles = StyleSheet.create({
  screen: {flex: 1},
});
