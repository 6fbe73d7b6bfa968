import {useEffect, useRef} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {Button} from '@/components/button';
import {Screens} from '@/constants/screens';
import type {TactoraRunModel} from '@/database/models/tactora_run';
import {useServerUrl} from '@/database/server_context';
import {useFocusedScreen} from '@/managers/navigation/store';

import {addChecklistItem} from '../../item_actions';
import {goToAddChecklistItem} from '../../navigation';
import {useSavingText} from '../../use_saving_text';

export function AddTaskButton({run, checklistId}: {run: TactoraRunModel; checklistId: string}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const save = useSavingText(run.id);
  const button = useRef<View>(null);
  const hasAdded = useRef(false);
  const isFormClosed = useFocusedScreen() === Screens.TACTORA_RUN;
  // Without a guard against double presses: it would drop the press of somebody who adds short tasks fast.
  const add = () =>
    goToAddChecklistItem(
      (task) => {
        hasAdded.current = true;
        save(() => addChecklistItem(serverUrl, run.id, checklistId, task));
      },
      {subtitle: run.name},
    );

  // Focuses the button, so that Enter opens the form for the next task. By itself, the focus would go to the
  // conversation beside the checklist.
  useEffect(() => {
    if (hasAdded.current && isFormClosed) {
      hasAdded.current = false;
      button.current?.focus();
    }
  }, [isFormClosed]);
  return (
    <View style={styles.place}>
      <Button
        ref={button}
        emphasis='tertiary'
        iconName='plus'
        text={intl.formatMessage({id: 'tactoras.checklist_item.add.button', defaultMessage: 'New'})}
        onPress={add}
        testID='tactora_run.add_task.button'
      />
    </View>
  );
}

const styles = StyleSheet.create({place: {alignItems: 'flex-start', paddingTop: 8, paddingBottom: 16}});
