import {useState} from 'react';
import {defineMessages, useIntl, type MessageDescriptor} from 'react-intl';

import {FloatingTextInput} from '@/components/floating_text_input';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import {Screens} from '@/constants/screens';
import {holdingTyped} from '@/managers/choice';
import {useClose} from '@/managers/navigation/back';
import {useCallbackScreen} from '@/managers/navigation/callbacks';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {startDetached} from '@/utils/detached';

import {FormPage} from './form_page';

const addMessages = defineMessages({
  title: {id: 'tactoras.checklist_item.add.label', defaultMessage: 'Task name'},
  description: {id: 'tactoras.checklist_item.add.description_label', defaultMessage: 'Description'},
  save: {id: 'tactoras.checklist_item.add.save', defaultMessage: 'Add'},
});

const editMessages = defineMessages({
  title: {id: 'tactoras.checklist_item.edit.title_label', defaultMessage: 'Task name'},
  description: {id: 'tactoras.checklist_item.edit.description_label', defaultMessage: 'Description'},
  save: {id: 'tactoras.checklist_item.edit.save', defaultMessage: 'Save'},
});

export function AddTask() {
  const add = useCallbackScreen(Screens.TACTORA_ADD_CHECKLIST_ITEM);
  return (
    <TaskForm
      messages={addMessages}
      onSave={({title, description}) => add?.(description ? {title, description} : {title})}
      testID='tactoras.checklist_item.add'
    />
  );
}

export function EditTask({currentTitle, currentDescription}: PropsOf<typeof Screens.TACTORA_EDIT_CHECKLIST_ITEM>) {
  const change = useCallbackScreen(Screens.TACTORA_EDIT_CHECKLIST_ITEM);
  return (
    <TaskForm
      messages={editMessages}
      current={{title: currentTitle, description: currentDescription}}
      // An unchanged text is left out, because others may have changed it meanwhile.
      onSave={({title, description}) =>
        change?.({
          ...(title !== currentTitle.trim() && {title}),
          ...(description !== currentDescription.trim() && {description}),
        })
      }
      testID='tactoras.checklist_item.edit'
    />
  );
}

type Texts = {title: string; description: string};

type Props = {
  messages: Record<'title' | 'description' | 'save', MessageDescriptor>;
  current?: Texts;
  /** Gets the texts without spaces at both ends. */
  onSave: (texts: Texts) => void;
  testID: string;
};

const NOTHING: Texts = {title: '', description: ''};

function TaskForm({messages, current = NOTHING, onSave, testID}: Props) {
  const intl = useIntl();
  const close = useClose();
  const [typed, setTyped] = useState(current);
  const [title, description] = [typed.title.trim(), typed.description.trim()];
  const isChanged = title !== current.title.trim() || description !== current.description.trim();
  const canSave = Boolean(title) && isChanged;

  function save() {
    onSave({title, description});
    // Holds what is typed until the form has closed. It would go to the conversation beside the checklist.
    startDetached(holdingTyped(close), 'Closing a form');
  }

  useHeaderButton({
    text: intl.formatMessage(messages.save),
    disabled: !canSave,
    onPress: save,
    testID: `${testID}.save.button`,
  });
  return (
    <FormPage testID={`${testID}.screen`}>
      <FloatingTextInput
        label={intl.formatMessage(messages.title)}
        value={typed.title}
        onChangeText={(text) => setTyped({...typed, title: text})}
        autoFocus
        disableFullscreenUI
        testID={`${testID}.title_input`}
      />
      <FloatingTextInput
        label={intl.formatMessage(messages.description)}
        value={typed.description}
        onChangeText={(text) => setTyped({...typed, description: text})}
        multiline
        multilineInputHeight={100}
        disableFullscreenUI
        testID={`${testID}.description_input`}
      />
    </FormPage>
  );
}
