import type {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';

type Props = {
  item: TactoraChecklistItemModel;
  runId: string;
  runName: string;
  channelId: string;
  /** For whoever may not work on the run, and once it is finished. */
  isDisabled: boolean;
};

/** A task in its checklist. Whatever can be done with the task opens from here. */
// Not built yet.
export function ChecklistItem(_props: Props) {
  return null;
}
