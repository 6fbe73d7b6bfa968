import {defineMessages, useIntl} from 'react-intl';

import {Button} from '@/components/button';
import {getServerCredentials} from '@/database/credentials';
import {useObserved} from '@/database/hooks';
import type {ServersModel} from '@/database/models/app/servers';
import {observeServerById} from '@/database/queries/servers';
import {useClose} from '@/managers/navigation/back';
import {keyboard} from '@/platform/keyboard';
import {startDetached} from '@/utils/detached';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';
import {shownAddress} from '@/utils/url/parse';

import {Intro} from '../intro';
import {useServerDraft} from '../server/draft';
import {NameAndSecret} from '../server/name_and_secret';
import {SignInScreen} from '../sign_in_screen';
import {saveServer} from './save';

export const editServerMessages = defineMessages({
  title: {id: 'edit_server.title', defaultMessage: 'Edit Server'},
  description: {id: 'edit_server.description', defaultMessage: 'Specify a display name for this server'},
  save: {id: 'edit_server.save', defaultMessage: 'Save'},
  saving: {id: 'edit_server.saving', defaultMessage: 'Saving'},
});

export function EditServer({serverId}: {serverId: string}) {
  const server = useObserved(() => observeServerById(serverId), [serverId]);
  return (
    <SignInScreen animated={false} testID='edit_server.screen'>
      <Intro title={editServerMessages.title} description={editServerMessages.description} />
      {server && <EditServerForm key={server.url} server={server} />}
    </SignInScreen>
  );
}

function EditServerForm({server: {url, displayName}}: {server: ServersModel}) {
  const intl = useIntl();
  const form = useServerDraft({url, displayName});
  const buttonDisabled = !form.draft.displayName || form.refusal?.field === 'displayName';

  async function loadSecret() {
    const secret = (await getServerCredentials(url))?.preauthSecret;
    if (secret) {
      form.change('preauthSecret', secret);
      form.setShowAdvancedOptions(true);
    }
  }
  useDidMount(() => startDetached(loadSecret(), "Reading a server's secret"));

  const close = useClose();
  const [handleUpdate, isSaving] = useOneAtATime(async () => {
    if (buttonDisabled) {
      return;
    }
    form.refuse(undefined);
    startDetached(keyboard.dismiss(), 'Dismissing the keyboard');
    const refusal = await saveServer(form.draft, intl);
    form.refuse(refusal);
    if (!refusal) {
      await close();
    }
  });

  return (
    <>
      <NameAndSecret
        form={form}
        nameHelp={intl.formatMessage(
          {id: 'edit_server.display_help', defaultMessage: 'Server: {url}'},
          {url: shownAddress(url)},
        )}
        canShowSecret
        onSubmit={handleUpdate}
      />
      <Button
        size='lg'
        text={intl.formatMessage(isSaving ? editServerMessages.saving : editServerMessages.save)}
        onPress={handleUpdate}
        disabled={buttonDisabled || isSaving}
        showLoader={isSaving}
        testID='edit_server_form.save.button'
      />
    </>
  );
}
