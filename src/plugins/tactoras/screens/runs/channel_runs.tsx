import {SafeAreaView} from 'react-native-safe-area-context';

import {Screens} from '@/constants/screens';
import {LIST_COLUMN} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {useServer} from '@/database/server_context';

import {queryTactoraRunsPerChannel} from '../../queries';
import {fetchFinishedRunsForChannel} from '../../run_actions';
import {useFollowedRuns} from '../../sync';
import {RunList} from './run_list';

/** The runs of one channel. All open ones are stored, the finished ones are fetched from the server. */
export function ChannelRuns({channelId}: {channelId: string}) {
  const {serverUrl, database} = useServer();
  const storedRuns = useObserved(
    () => queryTactoraRunsPerChannel(database, channelId).observe(['currentStatus', 'updateAt']),
    [database, channelId],
  );
  useFollowedRuns(channelId);
  return (
    <SafeAreaView edges={['bottom', 'left', 'right']} style={LIST_COLUMN} testID='tactora_runs.screen'>
      <RunList
        location={Screens.TACTORAS_RUNS}
        storedRuns={storedRuns}
        fetchPage={(page) => fetchFinishedRunsForChannel(serverUrl, channelId, page)}
        channelId={channelId}
      />
    </SafeAreaView>
  );
}
