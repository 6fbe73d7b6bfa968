/*
 * Lets the user name and describe a new checklist for an existing channel. The typed texts live
 * here: `RunForm` gets them inside `run` and reports edits through `onChange`, and once the run
 * exists its page is opened.
 */
import {useState} from 'react';
import {defineMessage, useIntl} from 'react-intl';

import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {observeCurrentTeamId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import type {PropsOf} from '@/managers/navigation/screen_props';

import {goToTactoraRun} from '../navigation';
import {RunForm} from './run_form';

const DESCRIPTION = defineMessage({
  id: 'tactoras.start_checklist.description_label',
  defaultMessage: 'Description (optional)',
});

/** Creates a checklist for the channel without a template. */
export function CreateQuickChecklist({
  channelId,
  channelName,
}: PropsOf<typeof Screens.TACTORAS_CREATE_QUICK_CHECKLIST>) {
  const intl = useIntl();
  const {database} = useServer();
  // Empty for as long as no current team has been observed.
  const teamId = useObserved(() => observeCurrentTeamId(database), [database]) ?? '';
  const firstName = intl.formatMessage(
    {id: 'tactoras.start_checklist.first_name', defaultMessage: '{channelName} Checklist'},
    {channelName},
  );
  // The suggestion, such as "Sales Checklist" for the channel "Sales", is only the first state. A
  // later change of `channelName` does not overwrite what was typed.
  const [texts, setTexts] = useState({name: firstName, description: ''});
  return (
    <RunForm
      screen={Screens.TACTORAS_CREATE_QUICK_CHECKLIST}
      run={{tactoraId: '', teamId, channelId, ...texts}}
      onChange={(change) => setTexts((before) => ({...before, ...change}))}
      descriptionLabel={DESCRIPTION}
      onCreated={({id}) => goToTactoraRun(id)}
    />
  );
}
