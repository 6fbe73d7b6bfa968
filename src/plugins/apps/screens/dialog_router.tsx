/*
 * Turns the configuration of a dialog into the first step for `FormPages`, so that it runs through
 * the same pages as an app's form.
 */
import {useState} from 'react';
import {useIntl} from 'react-intl';

import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import type {PropsOf} from '@/managers/navigation/screen_props';

import {dialogStep} from '../forms/dialog_step';
import {FormPages} from '../forms/form_pages';

/** The dialog of an integration. */
export function DialogRouter({config, channelId}: PropsOf<typeof Screens.DIALOG_ROUTER>) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  // Kept in state, so later changes of the props do not replace the step.
  const [first] = useState(() => dialogStep(config, {serverUrl, intl, channelId}));
  return <FormPages first={first} screen={Screens.DIALOG_ROUTER} closeTestID='close.interactive_dialog.button' />;
}
