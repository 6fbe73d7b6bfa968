import {defineMessages, useIntl} from 'react-intl';

import {type ScreenName, Screens} from '@/constants/screens';
import type {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';
import {useServer} from '@/database/server_context';
import {askYesOrNo} from '@/managers/alerts';
import {afterSheet, openFromSheet} from '@/managers/navigation/sheet';
import {startDetached} from '@/utils/detached';
import {usePreventDoubleTap} from '@/utils/hooks/use_prevent_double_tap';

import {
  assigneeIds,
  deleteChecklistItem,
  dueDates,
  setAssignee,
  setChecklistItemCommand,
  setDueDate,
  updateChecklistItemTitleAndDescription,
} from '../item_actions';
import {goToEditChecklistItem, goToEditCommand, goToSelectDate, goToSelectUser} from '../navigation';
import {peopleIdsOf} from '../people';
import {getTactoraRunById} from '../queries';
import {tellingRefusal} from '../telling_refusal';
import {useSavingText} from '../use_saving_text';
import type {TaskRun} from './task_sheet';

const messages = defineMessages({
  assignee: {id: 'tactoras.checklist_item.assignee', defaultMessage: 'Assignee'},
  deleteTitle: {id: 'tactoras.checklist_item.delete_task_title', defaultMessage: 'Delete task'},
  deleteQuestion: {
    id: 'tactoras.checklist_item.delete_task_confirmation',
    defaultMessage: 'Are you sure you want to delete this task? This action cannot be undone.',
  },
  cancel: {id: 'tactoras.checklist_item.delete_task_cancel', defaultMessage: 'Cancel'},
  confirm: {id: 'tactoras.checklist_item.delete_task_confirm', defaultMessage: 'Delete'},
});

/** Functions that open the editors of a task from its sheet. */
export function useTaskEditing(task: TactoraChecklistItemModel, {runId, runName, channelId}: TaskRun) {
  const intl = useIntl();
  const {serverUrl, database} = useServer();
  const saveText = useSavingText(runId);
  const ids = {runId, itemId: task.id};
  const change = (action: Promise<object>) =>
    startDetached(tellingRefusal(serverUrl, runId, action), 'Changing a task');

  const editTexts = useOpening(Screens.TACTORA_EDIT_CHECKLIST_ITEM, () =>
    goToEditChecklistItem(
      (changes) => saveText(() => updateChecklistItemTitleAndDescription(serverUrl, ids, changes)),
      {subtitle: runName, currentTitle: task.title, currentDescription: task.description},
    ),
  );

  const selectAssignee = useOpening(Screens.TACTORA_SELECT_USER, async () => {
    const run = await getTactoraRunById(database, runId);
    const assign = (userId: string) => change(setAssignee(serverUrl, ids, userId));
    goToSelectUser(
      {handleSelect: ({id}) => assign(id), handleRemove: () => assign('')},
      {
        runName,
        channelId,
        title: intl.formatMessage(messages.assignee),
        participantIds: run ? peopleIdsOf(run) : [],
        selected: assigneeIds.latest(serverUrl, task.id, task.assigneeId ?? '') || undefined,
      },
    );
  });

  const selectDate = useOpening(Screens.TACTORAS_SELECT_DATE, () => {
    const selectedDate = dueDates.latest(serverUrl, task.id, task.dueDate);
    goToSelectDate((dueDate) => change(setDueDate(serverUrl, ids, dueDate)), {
      subtitle: runName,
      selectedDate: selectedDate > 0 ? selectedDate : undefined,
    });
  });

  const editCommand = useOpening(Screens.TACTORA_EDIT_COMMAND, () =>
    goToEditCommand((command) => saveText(() => setChecklistItemCommand(serverUrl, ids, command)), {
      subtitle: runName,
      channelId,
      savedCommand: task.command ?? '',
    }),
  );

  const askToDelete = usePreventDoubleTap(async () => {
    const isSure = await askYesOrNo(intl, {
      title: messages.deleteTitle,
      question: messages.deleteQuestion,
      no: messages.cancel,
      yes: messages.confirm,
      isDestructive: true,
    });
    if (isSure) {
      await afterSheet(() => change(deleteChecklistItem(serverUrl, ids)));
    }
  });

  return {editTexts, selectAssignee, selectDate, editCommand, askToDelete};
}

/** After the editor has closed, the sheet opens again and shows the change. */
function useOpening(editor: ScreenName, open: () => unknown) {
  return () => startDetached(openFromSheet(editor, open), 'Opening an editor of a task');
}
