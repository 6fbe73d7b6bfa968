import {useIntl} from 'react-intl';

import {switchToChannelById} from '@/actions/remote/channel_switch';
import {setTriggerId} from '@/actions/slots';
import type {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';
import {useServerUrl} from '@/database/server_context';
import {openAnswer} from '@/managers/choice';
import {handleCallsSlashCommand} from '@/plugins/calls/commands';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {restoreChecklistItem, runChecklistItem, skipChecklistItem, updateChecklistItem} from '../item_actions';
import {tellingRefusal} from '../telling_refusal';
import type {TaskRun} from './task_sheet';

/** What a press on a task does. A second press is ignored while the first one's change or command is under way. */
export function useTaskWork(task: TactoraChecklistItemModel, {runId, channelId}: Omit<TaskRun, 'runName'>) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const ids = {runId, itemId: task.id};

  const [changeState, isChanging] = useOneAtATime((change: () => Promise<object>) =>
    tellingRefusal(serverUrl, runId, change()),
  );
  const toggle = () => changeState(() => updateChecklistItem(serverUrl, ids, task.state === 'closed' ? '' : 'closed'));
  const skipOrRestore = () =>
    changeState(() => (task.state === 'skipped' ? restoreChecklistItem : skipChecklistItem)(serverUrl, ids));

  const [runCommand, isRunning] = useOneAtATime(async () => {
    const {command} = task;
    const opening = openAnswer(
      () => runChecklistItem(serverUrl, ids),
      async ({triggerId}) => {
        // The answer to the command appears in the channel.
        const result = await switchToChannelById(serverUrl, channelId);
        if (triggerId) {
          // Only now, because switching to the channel would have closed a dialog.
          setTriggerId(serverUrl, triggerId, channelId);
        }
        if (command?.startsWith('/call')) {
          await handleCallsSlashCommand(command, {serverUrl, channelId, rootId: ''}, intl);
        }
        return result;
      },
    );
    await tellingRefusal(serverUrl, runId, opening);
  });
  return {toggle, skipOrRestore, isChanging, runCommand, isRunning};
}

export type TaskWork = ReturnType<typeof useTaskWork>;
