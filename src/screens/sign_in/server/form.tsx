import {defineMessages, useIntl} from 'react-intl';

import {Button} from '@/components/button';

import {Field, useFieldRef} from '../field';
import type {DraftState} from './draft';
import {NameAndSecret} from './name_and_secret';

type Props = {
  form: DraftState;
  autoFocus: boolean;
  disableServerUrl: boolean;
  buttonDisabled: boolean;
  connecting: boolean;
  /** While an attempt is running, this cancels it. */
  handleConnect: () => void;
};

const messages = defineMessages({
  url: {id: 'mobile.components.select_server_view.enterServerUrl', defaultMessage: 'Enter Server URL'},
  nameHelp: {
    id: 'mobile.components.select_server_view.displayHelp',
    defaultMessage: 'Choose a display name for your server',
  },
  connect: {id: 'mobile.components.select_server_view.connect', defaultMessage: 'Connect'},
  connecting: {id: 'mobile.components.select_server_view.connecting', defaultMessage: 'Connecting'},
});

export function ServerForm({form, autoFocus, disableServerUrl, buttonDisabled, connecting, handleConnect}: Props) {
  const intl = useIntl();
  const nameField = useFieldRef();
  return (
    <>
      <Field
        {...form.bind('url')}
        label={intl.formatMessage(messages.url)}
        autoFocus={autoFocus}
        editable={!disableServerUrl}
        keyboardType='url'
        returnKeyType='next'
        onSubmitEditing={() => nameField.current?.focus()}
        testID='server_form.server_url.input'
      />
      <NameAndSecret
        form={form}
        nameField={nameField}
        nameHelp={intl.formatMessage(messages.nameHelp)}
        focusesName={!autoFocus && Boolean(form.draft.url)}
        onSubmit={handleConnect}
      />
      <Button
        size='lg'
        text={intl.formatMessage(connecting ? messages.connecting : messages.connect)}
        onPress={handleConnect}
        disabled={buttonDisabled}
        showLoader={connecting}
        testID='server_form.connect.button'
      />
    </>
  );
}
