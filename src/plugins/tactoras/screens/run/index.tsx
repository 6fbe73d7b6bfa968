import {useEffect, useState} from 'react';
import {defineMessages, useIntl} from 'react-intl';
import {SafeAreaView} from 'react-native-safe-area-context';

import type {ActionFailure} from '@/actions/frame';
import {EmptyView} from '@/components/states/empty_view';
import {LoadingView} from '@/components/states/loading';
import {useIsReachable} from '@/components/use_outage';
import {LIST_COLUMN} from '@/constants/view';
import {useObservedAll} from '@/database/hooks';
import {observeCurrentUserId} from '@/database/queries/system';
import {useServer, useServerUrl} from '@/database/server_context';
import {isRefusal} from '@/utils/errors';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {observeRunContents, type RunContents} from '../../contents';
import {runFields} from '../../fields';
import {useFetchedPeople} from '../../people';
import {fetchTactoraRun} from '../../run_actions';
import {isRunFinished} from '../../status';
import {useShownRun} from '../../storing';
import {useFollowedRuns} from '../../sync';
import {UnreachableRunIllustration} from '../illustrations';
import {Checklists} from './checklists';
import {FinishButton} from './finish_button';
import {Introduction} from './introduction';
import {OutOfDateBanner} from './out_of_date_banner';

const messages = defineMessages({
  refused: {
    id: 'tactoras.fetch_error.description',
    defaultMessage: "You don't have permission to view this, or it may no longer exist.",
  },
  unreachable: {
    id: 'tactoras.tactora_run.error.description',
    defaultMessage: 'Please check your network connection or try again later.',
  },
});

/** One run, on which its people work. */
export function TactoraRun({tactoraRunId}: {tactoraRunId: string}) {
  const {database} = useServer();
  const stored = useObservedAll(
    () => ({contents: observeRunContents(database, tactoraRunId), userId: observeCurrentUserId(database)}),
    [database, tactoraRunId],
  );
  useShownRun(tactoraRunId);
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={LIST_COLUMN} testID='tactora_run.screen'>
      {stored?.contents && <StoredRun contents={stored.contents} userId={stored.userId} />}
      {stored && !stored.contents && <MissingRun runId={tactoraRunId} />}
    </SafeAreaView>
  );
}

function StoredRun({contents, userId}: {contents: RunContents; userId: string}) {
  const {run, pendingCount} = contents;
  const {channelId, ownerUserId, participantIds, lastSyncAt} = runFields(run);
  useFollowedRuns(channelId);
  useFetchedPeople(contents.unknownAssigneeIds);
  const isFinished = isRunFinished(run);
  const isParticipant = [ownerUserId, ...participantIds].includes(userId);
  const isReadOnly = isFinished || !isParticipant;
  return (
    <>
      <OutOfDateBanner lastSyncAt={lastSyncAt} />
      <Checklists
        contents={contents}
        isFinished={isFinished}
        isReadOnly={isReadOnly}
        header={<Introduction contents={contents} isParticipant={isParticipant} isReadOnly={isReadOnly} />}
        footer={isReadOnly ? undefined : <FinishButton runId={run.id} pendingCount={pendingCount} />}
      />
    </>
  );
}

/** Fetches a run that is not stored. It may be finished, or come from a link or the server's list. */
function MissingRun({runId}: {runId: string}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const [failure, setFailure] = useState<ActionFailure>();
  const [load, isLoading] = useOneAtATime(async () => {
    const result = await fetchTactoraRun(serverUrl, runId);
    setFailure('error' in result ? result : undefined);
  });
  const isReachable = useIsReachable();
  useEffect(() => load(), [load, runId, isReachable]);
  if (isLoading || !failure) {
    return <LoadingView />;
  }
  return (
    <EmptyView
      drawing={<UnreachableRunIllustration />}
      title={intl.formatMessage({id: 'tactoras.tactora_run.error.title', defaultMessage: 'Unable to fetch details'})}
      text={intl.formatMessage(isRefusal(failure.error) ? messages.refused : messages.unreachable)}
      button={{text: intl.formatMessage({id: 'loading_error.retry', defaultMessage: 'Retry'}), onPress: load}}
    />
  );
}
