import {defineMessages, useIntl} from 'react-intl';

import type {HeaderRightButton} from '@/components/header/header';
import {MenuRow} from '@/components/menu/menu_row';
import {useObserved, useObservedAll} from '@/database/hooks';
import {observeChannel} from '@/database/queries/channel';
import {observeCount} from '@/database/queries/count';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {afterSheet} from '@/managers/navigation/sheet';
import {select} from '@/utils/select';

import {isFollowed} from './followed';
import {goToCreateQuickChecklist, goToTactoraRun, goToTactoraRuns} from './navigation';
import {observeIsTactorasEnabled, queryTactoraRunsPerChannel} from './queries';
import {useFollowedRuns} from './sync';

const messages = defineMessages({
  runs: {id: 'tactoras.tactoras_runs.title', defaultMessage: 'Tactora checklists'},
});

/** The button in a team channel's header that opens its runs. While it shows, the stored runs are kept up to date. */
export function useTactoraRunsButton(channelId: string): HeaderRightButton | undefined {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  useFollowedRuns(channelId);
  const facts = useObservedAll(
    () => ({
      isEnabled: observeIsTactorasEnabled(database),
      openRuns: queryTactoraRunsPerChannel(database, channelId, {finished: false}).observe(),
      channelName: observeChannelName(database, channelId),
    }),
    [database, channelId],
  );
  const open = () => {
    const {openRuns = [], channelName = ''} = facts ?? {};
    // Before the channel's runs have been fetched there may be some, so the list opens, which shows them as they come.
    if (openRuns.length === 0 && isFollowed(serverUrl, channelId)) {
      goToCreateQuickChecklist(channelId, channelName);
    } else if (openRuns.length === 1) {
      goToTactoraRun(openRuns[0].id);
    } else {
      goToTactoraRuns(channelId, channelName);
    }
  };
  if (!facts?.isEnabled) {
    return undefined;
  }
  return {
    iconName: 'product-tactoras',
    count: facts.openRuns.length || '+',
    onPress: open,
    accessibilityLabel: intl.formatMessage(messages.runs),
    testID: 'channel_header.tactora_runs.button',
  };
}

/** Whether the channel has any runs, also finished ones. */
export function useHasTactoraRuns(channelId: string): boolean {
  const {database} = useServer();
  const facts = useObservedAll(
    () => ({
      isEnabled: observeIsTactorasEnabled(database),
      count: observeCount(queryTactoraRunsPerChannel(database, channelId)),
    }),
    [database, channelId],
  );
  return Boolean(facts?.isEnabled && facts.count);
}

type OptionProps = {channelId: string; location: 'quick_actions' | 'channel_actions'};

export function TactoraRunsOption({channelId, location}: OptionProps) {
  const intl = useIntl();
  const {database} = useServer();
  const openRuns = useObserved(
    () => observeCount(queryTactoraRunsPerChannel(database, channelId, {finished: false})),
    [database, channelId],
  );
  const channelName = useObserved(() => observeChannelName(database, channelId), [database, channelId]) ?? '';
  const inModal = location === 'channel_actions';
  return (
    <MenuRow
      inSheet={!inModal}
      leftIcon='product-tactoras'
      text={intl.formatMessage(messages.runs)}
      info={String(openRuns ?? 0)}
      onPress={() => afterSheet(() => goToTactoraRuns(channelId, channelName, {inModal}))}
      testID={`${location}.tactora_runs.option`}
    />
  );
}

function observeChannelName(database: Database, channelId: string) {
  return select(observeChannel(database, channelId), (channel) => channel?.displayName ?? '');
}
