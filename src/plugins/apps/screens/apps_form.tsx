/*
 * Opens the form of an app as the first page of `FormPages`, which runs it from there.
 */
import {useState} from 'react';
import {useIntl} from 'react-intl';

import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import type {PropsOf} from '@/managers/navigation/screen_props';

import {appStep} from '../forms/app_step';
import {FormPages} from '../forms/form_pages';

export function AppsForm({form, ...origin}: PropsOf<typeof Screens.APPS_FORM>) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  // Built once for each mounted screen, so a new render does not start the form over.
  const [first] = useState(() => appStep(form, origin, {serverUrl, intl}));
  return <FormPages first={first} screen={Screens.APPS_FORM} closeTestID='close.apps_form.button' />;
}
