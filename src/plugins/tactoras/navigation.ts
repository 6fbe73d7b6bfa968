import {type ScreenName, Screens} from '@/constants/screens';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {isActiveServer} from '@/database/queries/servers';
import {type ScreenCallbacks, setCallback} from '@/managers/navigation/callbacks';
import {navigateToChannelInfoScreen, navigateToScreen} from '@/managers/navigation/navigate';
import type {Opening, PropsOf} from '@/managers/navigation/screen_props';
import {NavigationStore} from '@/managers/navigation/store';
import {isRefusal} from '@/utils/errors';

import {fetchIsTactorasEnabled, getTactoraRunById} from './queries';
import {fetchTactoraRun} from './run_actions';

export function goToTactoraRuns(channelId: string, channelName: string, {inModal = false} = {}): void {
  const navigate = inModal ? navigateToChannelInfoScreen : navigateToScreen;
  navigate(Screens.TACTORAS_RUNS, {channelId, channelName});
}

/** If the run is not stored, the screen fetches it. */
export function goToTactoraRun(tactoraRunId: string): void {
  open(Screens.TACTORA_RUN, {tactoraRunId});
}

/**
 * Opens the run, or resolves to what prevents it. A run that is not stored is fetched first, because only few finished
 * ones stay stored. When that fails for want of a connection, the run's screen opens all the same, and tries again.
 */
export async function openTactoraRun(
  serverUrl: string,
  runId: string,
): Promise<'tactorasOff' | 'runNotFound' | undefined> {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  if (!(await fetchIsTactorasEnabled(database))) {
    return 'tactorasOff';
  }
  if (!(await getTactoraRunById(database, runId))) {
    const fetched = await fetchTactoraRun(serverUrl, runId);
    if ('error' in fetched && isRefusal(fetched.error)) {
      return 'runNotFound';
    }
  }
  if (await isActiveServer(serverUrl)) {
    goToTactoraRun(runId);
  }
  return undefined;
}

export function goToPostUpdate(tactoraRunId: string): void {
  open(Screens.TACTORA_POST_UPDATE, {tactoraRunId});
}

export function goToEditTactoraRun(props: PropsOf<typeof Screens.TACTORA_RENAME_RUN>): void {
  open(Screens.TACTORA_RENAME_RUN, props);
}

// These screens pass their result to a callback that is set beforehand.
export const goToRenameChecklist = opener(Screens.TACTORA_RENAME_CHECKLIST);
export const goToAddChecklistItem = opener(Screens.TACTORA_ADD_CHECKLIST_ITEM);
export const goToEditChecklistItem = opener(Screens.TACTORA_EDIT_CHECKLIST_ITEM);
export const goToEditCommand = opener(Screens.TACTORA_EDIT_COMMAND);
export const goToSelectUser = opener(Screens.TACTORA_SELECT_USER);
export const goToSelectDate = opener(Screens.TACTORAS_SELECT_DATE);
export const goToStartARun = opener(Screens.TACTORAS_START_A_RUN);

export function goToSelectTactora(channelId: string): void {
  open(Screens.TACTORAS_SELECT_TACTORA, {channelId});
}

export function goToCreateQuickChecklist(channelId: string, channelName: string): void {
  navigateToScreen(Screens.TACTORAS_CREATE_QUICK_CHECKLIST, {channelId, channelName});
}

function opener<Screen extends keyof ScreenCallbacks>(screen: Screen) {
  return (callback: ScreenCallbacks[Screen], ...props: Opening<Screen>): void => {
    setCallback(screen, callback);
    open(screen, ...props);
  };
}

/** When a modal is open, the screen opens within it. */
function open<Screen extends ScreenName>(screen: Screen, ...props: Opening<Screen>): void {
  if (NavigationStore.isModalOpen()) {
    navigateToChannelInfoScreen(screen, ...props);
  } else {
    navigateToScreen(screen, ...props);
  }
}
