import {useState} from 'react';
import {useIntl} from 'react-intl';
import {combineLatest, switchMap} from 'rxjs';

import {switchToGlobalTactoras, switchToGlobalThreads} from '@/actions/local/team_screen';
import {ShortcutRow} from '@/components/channel_row/shortcut_row';
import {ThreadsButton} from '@/components/channel_row/threads_button';
import {Events} from '@/constants/events';
import {type ScreenName, Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observeCurrentChannelId, observeCurrentTeamId} from '@/database/queries/system';
import {observeTeamLastChannelId} from '@/database/queries/team_history';
import {observeUnsent} from '@/database/queries/unsent';
import type {Database} from '@/database/records/database';
import {useServer, useServerUrl} from '@/database/server_context';
import {isBegun, observeBegunDrafts} from '@/managers/writing';
import {useIsTablet} from '@/platform/device';
import {goToAgentChat} from '@/plugins/agents/navigation';
import {observeIsAgentsEnabled} from '@/plugins/agents/queries';
import {observeHasRunningTactoraRunsInTeam, observeIsTactorasEnabled} from '@/plugins/tactoras/queries';
import {useAppEvent} from '@/utils/hooks/use_app_event';

import {DraftsButton} from './drafts_button';

/** The rows above the categories. On a tablet, the one whose screen is open is marked. */
export function Shortcuts({activeScreen}: {activeScreen?: ScreenName}) {
  const {serverUrl, database} = useServer();
  const isTablet = useIsTablet();
  // Read together: a row that comes later would push all others down.
  const observed = useObservedAll(
    () => ({
      team: observeTeamState(database),
      unsent: observeUnsent(database),
      begun: observeBegunDrafts(serverUrl),
    }),
    [serverUrl, database],
  );
  if (!observed) {
    return null;
  }
  const {team, unsent, begun} = observed;
  const drafts = unsent.drafts.filter((draft) => !isBegun(draft, begun));
  const inPane = team.lastChannelId ?? activeScreen;
  const isOpen = (screen: ScreenName) => isTablet && inPane === screen;
  const showsThreads = isTablet && !team.currentChannelId && [inPane, activeScreen].includes(Screens.GLOBAL_THREADS);
  return (
    <>
      {team.isCRTEnabled && <ThreadsButton isActive={showsThreads} onPress={() => switchToGlobalThreads(serverUrl)} />}
      <DraftsButton isActive={isOpen(Screens.GLOBAL_DRAFTS)} unsent={{...unsent, drafts}} />
      {team.agentsEnabled && <AgentsButton />}
      {team.tactorasEnabled && team.hasRunningRuns && (
        <TactorasButton isActive={isOpen(Screens.PARTICIPANT_TACTORAS)} />
      )}
    </>
  );
}

/** The screen that has last said that it is shown. */
export function useActiveScreen(): ScreenName | undefined {
  const [activeScreen, setActiveScreen] = useState<ScreenName>();
  useAppEvent(Events.ACTIVE_SCREEN, setActiveScreen);
  return activeScreen;
}

/** The screen of agents covers this list, so the row is never marked as open. */
function AgentsButton() {
  const intl = useIntl();
  return (
    <ShortcutRow
      icon='creation-outline'
      label={intl.formatMessage({id: 'agents.home_button.title', defaultMessage: 'Agents'})}
      onPress={goToAgentChat}
      isActive={false}
      testID='channel_list.agents.button'
    />
  );
}

function TactorasButton({isActive}: {isActive: boolean}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  return (
    <ShortcutRow
      icon='product-tactoras'
      label={intl.formatMessage({id: 'tactoras.home_button.title', defaultMessage: 'Tactora checklists'})}
      onPress={() => switchToGlobalTactoras(serverUrl)}
      isActive={isActive}
      testID='channel_list.tactoras.button'
    />
  );
}

function observeTeamState(database: Database) {
  return observeCurrentTeamId(database).pipe(
    switchMap((teamId) =>
      combineLatest({
        agentsEnabled: observeIsAgentsEnabled(database),
        currentChannelId: observeCurrentChannelId(database),
        hasRunningRuns: observeHasRunningTactoraRunsInTeam(database, teamId),
        isCRTEnabled: observeIsCRTEnabled(database),
        lastChannelId: observeTeamLastChannelId(database, teamId),
        tactorasEnabled: observeIsTactorasEnabled(database),
      }),
    ),
  );
}
