import {useState} from 'react';
import {useIntl} from 'react-intl';

import {FloatingTextInput} from '@/components/floating_text_input';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {useClose} from '@/managers/navigation/back';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {startDetached} from '@/utils/detached';

import {updateTactoraRun} from '../run_actions';
import {useSavingText} from '../use_saving_text';
import {FormPage} from './form_page';

/** Changes the name of a run, and its summary where the server takes one. */
export function RenameRun({
  tactoraRunId,
  currentTitle,
  currentSummary,
  canEditSummary,
}: PropsOf<typeof Screens.TACTORA_RENAME_RUN>) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const [name, setName] = useState(currentTitle);
  const [summary, setSummary] = useState(currentSummary);
  const hasNewSummary = canEditSummary && summary !== currentSummary;
  const canSave = Boolean(name.trim()) && (name !== currentTitle || hasNewSummary);
  const close = useClose();
  const saveText = useSavingText(tactoraRunId);

  function save() {
    // What is unchanged here is not sent, because others may have changed it meanwhile.
    const changes = {
      name: name === currentTitle ? undefined : name.trim(),
      summary: hasNewSummary ? summary.trim() : undefined,
    };
    saveText(() => updateTactoraRun(serverUrl, tactoraRunId, changes));
    startDetached(close(), 'Closing a form');
  }

  useHeaderButton({
    text: intl.formatMessage({id: 'tactoras.tactora_run.rename.button', defaultMessage: 'Save'}),
    disabled: !canSave,
    onPress: save,
    testID: 'tactoras.tactora_run.rename.button',
  });
  return (
    <FormPage testID='tactora_rename_run.screen'>
      <FloatingTextInput
        label={intl.formatMessage({id: 'tactoras.tactora_run.rename.label', defaultMessage: 'Checklist name'})}
        value={name}
        onChangeText={setName}
        autoFocus
        disableFullscreenUI
        testID='tactoras.tactora_run.rename.input'
      />
      {canEditSummary && (
        <FloatingTextInput
          label={intl.formatMessage({id: 'tactoras.tactora_run.edit.summary_label', defaultMessage: 'Summary'})}
          value={summary}
          onChangeText={setSummary}
          multiline
          multilineInputHeight={100}
          disableFullscreenUI
          testID='tactoras.tactora_run.edit.summary_input'
        />
      )}
    </FormPage>
  );
}
