import {FlashList, type ListRenderItemInfo} from '@shopify/flash-list';
import {memo, type ReactElement, useState} from 'react';
import {StyleSheet, View} from 'react-native';

import type {TactoraChecklistItemModel} from '@/database/models/tactora_checklist_item';
import {device} from '@/platform/device';
import {RecycledCell} from '@/platform/lists';

import type {ChecklistContents, RunContents} from '../../contents';
import {ChecklistItem} from '../../task/checklist_item';
import {AddTaskButton} from './add_task_button';
import {ChecklistHeader} from './checklist_header';

type Props = {
  contents: RunContents;
  isFinished: boolean;
  isReadOnly: boolean;
  header: ReactElement;
  footer?: ReactElement;
};

type Row =
  | {type: 'checklist'; id: string; section: ChecklistContents; isOpen: boolean}
  | {type: 'task'; id: string; task: TactoraChecklistItemModel}
  | {type: 'add'; id: string};

/** Each row observes its own task, so that a change of one does not draw the others again. */
const TaskRow = memo(ChecklistItem);

/** Rows are low, and each draws people and dates. Drawing many of them ahead would delay the opening of the screen. */
const DRAW_DISTANCE = 100;

// By default the list keeps its first visible row in place. It would then follow a task that is moved.
const KEEP_OFFSET = {disabled: true};

/** The checklists with their tasks. Only the rows around the window are drawn: a run can have thousands. */
export function Checklists({contents, isFinished, isReadOnly, header, footer}: Props) {
  const {run, checklists, assignees} = contents;
  const [closedIds, setClosedIds] = useState<ReadonlySet<string>>(new Set());
  const rows = checklists.flatMap((section): Row[] => {
    const {id} = section.checklist;
    const isOpen = !closedIds.has(id);
    return [
      {type: 'checklist', id, section, isOpen},
      ...(isOpen ? section.tasks.map((task): Row => ({type: 'task', id: task.id, task})) : []),
      ...(isOpen && !isReadOnly ? [{type: 'add', id} as const] : []),
    ];
  });

  function toggle(id: string) {
    setClosedIds((closed) => new Set(closed.has(id) ? [...closed].filter((other) => other !== id) : [...closed, id]));
  }

  function renderRow({item: row}: ListRenderItemInfo<Row>) {
    switch (row.type) {
      case 'checklist':
        return (
          <ChecklistHeader
            run={run}
            contents={row.section}
            isOpen={row.isOpen}
            isActive={!isFinished}
            onToggle={() => toggle(row.id)}
          />
        );
      case 'add':
        return <AddTaskButton run={run} checklistId={row.id} />;
      default:
        return (
          <TaskRow
            item={row.task}
            assignee={assignees.get(row.task.assigneeId ?? '')}
            runId={run.id}
            runName={run.name}
            channelId={run.channelId}
            isDisabled={isReadOnly}
          />
        );
    }
  }

  return (
    <FlashList
      data={rows}
      // A new key mounts a recycled row anew, so that nothing of the former one remains, not even the focus.
      renderItem={(info) => (
        <View key={info.item.id} style={[styles.row, isReadOnly && styles.dim]}>
          {renderRow(info)}
        </View>
      )}
      keyExtractor={({type, id}) => `${type}:${id}`}
      getItemType={({type}) => type}
      CellRendererComponent={RecycledCell}
      drawDistance={DRAW_DISTANCE}
      maintainVisibleContentPosition={KEEP_OFFSET}
      ListHeaderComponent={header}
      ListFooterComponent={footer}
      showsVerticalScrollIndicator={device.hasMouse()}
      keyboardShouldPersistTaps='handled'
      testID='tactora_run.checklists'
    />
  );
}

const styles = StyleSheet.create({row: {paddingHorizontal: 20}, dim: {opacity: 0.72}});
