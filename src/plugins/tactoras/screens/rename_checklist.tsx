import {useState} from 'react';
import {useIntl} from 'react-intl';

import {FloatingTextInput} from '@/components/floating_text_input';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {Screens} from '@/constants/screens';
import {useClose} from '@/managers/navigation/back';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {startDetached} from '@/utils/detached';

import {FormPage} from './form_page';

export function RenameChecklist({currentTitle}: PropsOf<typeof Screens.TACTORA_RENAME_CHECKLIST>) {
  const intl = useIntl();
  const rename = useCallbackScreen(Screens.TACTORA_RENAME_CHECKLIST);
  const close = useClose();
  const [title, setTitle] = useState(currentTitle);
  const canSave = Boolean(title.trim()) && title !== currentTitle;

  function save() {
    rename?.(title.trim());
    startDetached(close(), 'Closing a form');
  }

  useHeaderButton({
    text: intl.formatMessage({id: 'tactoras.checklist.rename.button', defaultMessage: 'Save'}),
    disabled: !canSave,
    onPress: save,
    testID: 'tactoras.checklist.rename.button',
  });
  return (
    <FormPage testID='tactora_rename_checklist.screen'>
      <FloatingTextInput
        label={intl.formatMessage({id: 'tactoras.checklist.rename.label', defaultMessage: 'Section name'})}
        value={title}
        onChangeText={setTitle}
        autoFocus
        disableFullscreenUI
        testID='tactoras.checklist.rename.input'
      />
    </FormPage>
  );
}
