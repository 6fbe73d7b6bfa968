import {VimbraIcon} from '@/components/vimbra_icon';
import type {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';
import {dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

/** The task still shows although its condition no longer holds, because somebody has worked on it. */
const OUTLIVES_CONDITION = 'shown_because_modified';

/** Whether the task shows or not depends on a value of the run. */
export function isConditional({conditionAction, conditionReason}: TactoraChecklistItemModel): boolean {
  return Boolean(conditionReason) || conditionAction === OUTLIVES_CONDITION;
}

type Props = {task: TactoraChecklistItemModel; size: number; testID: string};

export function ConditionIcon({task, size, testID}: Props) {
  const theme = useTheme();
  const isWarning = task.conditionAction === OUTLIVES_CONDITION;
  const color = isWarning ? theme.errorTextColor : dimmedColor(theme);
  // A stretched icon would turn about a centre far below itself.
  const style = {color, alignSelf: 'flex-start', transform: 'rotate(90deg)'} as const;
  return <VimbraIcon name='source-branch' size={size} style={style} testID={testID} />;
}
