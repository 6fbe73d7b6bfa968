import {type ReactNode, useState} from 'react';
import {defineMessage, useIntl, type MessageDescriptor} from 'react-intl';

import {FloatingTextInput} from '@/components/floating_text_input';
import {useHeaderButton} from '@/components/navigation_header/use_header_button';
import type {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {openAnswer} from '@/managers/choice';
import {useClose, useFormRequest} from '@/managers/navigation/back';
import {tellingFailure} from '@/managers/snack_bar';
import type {RawTactoraRun} from '@/types/tactora';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {createTactoraRun, type NewRun} from '../run_actions';
import {FormPage} from './form_page';

const CREATE = defineMessage({id: 'mobile.create_channel', defaultMessage: 'Create'});

type Props = {
  screen: typeof Screens.TACTORAS_CREATE_QUICK_CHECKLIST | typeof Screens.TACTORAS_START_A_RUN;
  run: NewRun;
  onChange: (texts: Partial<Pick<NewRun, 'name' | 'description'>>) => void;
  descriptionLabel: MessageDescriptor;
  /** Whether the run has everything that it needs besides the name. */
  isReady?: boolean;
  /** Called after the form has closed by itself, not when the user has left it before. */
  onCreated: (run: RawTactoraRun) => unknown;
  children?: ReactNode;
};

/** The name and description of a new run. The form stays open with its texts until the server has created the run. */
export function RunForm({screen, run, onChange, descriptionLabel, isReady = true, onCreated, children}: Props) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const [name, description] = [run.name.trim(), run.description.trim()];
  const [isNameTouched, setIsNameTouched] = useState(false);
  const close = useClose();

  const ask = useFormRequest();
  const [create, isCreating] = useOneAtATime(() =>
    tellingFailure(
      openAnswer(
        () => ask(() => createTactoraRun(serverUrl, {...run, name, description})),
        async (created) => {
          await close();
          await onCreated(created.run);
          return {};
        },
      ),
    ),
  );
  useHeaderButton({
    text: intl.formatMessage(CREATE),
    disabled: !name || !isReady || isCreating,
    onPress: create,
    testID: `${screen}.create.button`,
  });
  return (
    <FormPage testID={`${screen}.screen`}>
      <FloatingTextInput
        label={intl.formatMessage({id: 'tactoras.start_run.run_name_label', defaultMessage: 'Name'})}
        placeholder={intl.formatMessage({id: 'tactoras.start_run.run_name_placeholder', defaultMessage: 'Add a name'})}
        error={
          name || !isNameTouched
            ? undefined
            : intl.formatMessage({id: 'tactoras.start_run.run_name_error', defaultMessage: 'Please add a name'})
        }
        value={run.name}
        editable={!isCreating}
        onChangeText={(text) => {
          setIsNameTouched(true);
          onChange({name: text});
        }}
        disableFullscreenUI
        testID={`${screen}.name_input`}
      />
      <FloatingTextInput
        label={intl.formatMessage(descriptionLabel)}
        value={run.description}
        editable={!isCreating}
        onChangeText={(text) => onChange({description: text})}
        multiline
        disableFullscreenUI
        testID={`${screen}.description_input`}
      />
      {children}
    </FormPage>
  );
}
