import {defineMessages, type IntlShape} from 'react-intl';

import {requestAction} from '@/actions/frame';
import {sendEphemeralPost} from '@/actions/remote/ephemeral_post';
import {AppCallResponseTypes} from '@/constants/app';
import {isActiveServer} from '@/database/queries/servers';
import {noteStay} from '@/managers/choice';
import {handleGotoLocation} from '@/managers/navigation/goto_location';
import {openAppsForm} from '@/managers/navigation/openers';
import type {AppBinding, AppCallRequest, AppCallResponse, AppCallResult, AppContext} from '@/types/app';
import {getErrorMessage} from '@/utils/errors';
import {whenTypingPauses} from '@/utils/hands';

import {cleanForm} from './cleaning';
import {readReply} from './records';

const {OK, ERROR, FORM, NAVIGATE} = AppCallResponseTypes;

const messages = defineMessages({
  malformedBinding: {
    id: 'apps.error.malformed_binding',
    defaultMessage: 'This binding is not properly formed. Contact the App developer.',
  },
  noForm: {
    id: 'apps.error.responses.form.no_form',
    defaultMessage: 'Response type is `form`, but no valid form was included in the response.',
  },
  noUrl: {
    id: 'apps.error.responses.navigate.no_url',
    defaultMessage: 'Response type is `navigate`, but no url was included in response.',
  },
  unknownError: {id: 'apps.error.unknown', defaultMessage: 'Unknown error occurred.'},
});

/** Runs what a button, a command or a form asks for. */
export function doAppSubmit(serverUrl: string, request: AppCallRequest, intl: IntlShape) {
  return runCall('doAppSubmit', [OK, FORM, NAVIGATE], {serverUrl, request, intl}, {trackAsSubmit: true});
}

export function doAppFetchForm(serverUrl: string, request: AppCallRequest, intl: IntlShape) {
  return runCall('doAppFetchForm', [FORM], {serverUrl, request, intl});
}

/** Asks for the options of a field. */
export function doAppLookup(serverUrl: string, request: AppCallRequest, intl: IntlShape) {
  return runCall('doAppLookup', [OK], {serverUrl, request, intl});
}

/** Shows the form of a pressed entry, or runs its call. */
export async function handleBindingClick(
  serverUrl: string,
  {form, submit}: AppBinding,
  context: AppContext,
  intl: IntlShape,
): Promise<AppCallResult> {
  if (form?.source) {
    return doAppFetchForm(serverUrl, {...form.source, context}, intl);
  }
  if (form?.submit) {
    return {data: {type: FORM, form}};
  }
  return submit && !form
    ? doAppSubmit(serverUrl, {...submit, context}, intl)
    : refuse(intl.formatMessage(messages.malformedBinding));
}

function replyType({type}: AppCallResponse): string {
  return type || OK;
}

/** For places without a form, which would show each error at its own field. */
export function errorTextOf({text, data}: AppCallResponse, intl: IntlShape): string {
  return (
    [text, ...Object.values(data?.errors ?? {})].filter(Boolean).join('\n') || intl.formatMessage(messages.unknownError)
  );
}

/** Shows an app's answer: opens a form or a link, or shows a text in the conversation to this user alone. */
export async function routeCallReply(
  serverUrl: string,
  reply: AppCallResponse,
  context: AppContext,
  intl: IntlShape,
  rootId = context.root_id,
): Promise<void> {
  const type = replyType(reply);
  if (type === FORM) {
    await whenTypingPauses();
  }
  // When another server is on screen by now, a form opened over it would send its values to that server.
  if ((type === FORM || type === NAVIGATE) && !(await isActiveServer(serverUrl))) {
    return;
  }
  switch (type) {
    case FORM:
      if (reply.form) {
        openAppsForm({form: reply.form, context, rootId});
      }
      break;
    case NAVIGATE:
      await handleGotoLocation(serverUrl, intl, reply.navigate_to_url ?? '');
      break;
    default: {
      const text = reply.type === ERROR ? errorTextOf(reply, intl) : reply.text;
      if (text) {
        await sendEphemeralPost(serverUrl, text, context.channel_id ?? '', rootId, reply.app_metadata?.bot_user_id);
      }
    }
  }
}

type Call = {serverUrl: string; request: AppCallRequest; intl: IntlShape};

/** The plugin passes on the status of the app behind it. So a refusal does not mean that the session here has ended. */
async function runCall(
  name: string,
  accepted: string[],
  {serverUrl, request, intl}: Call,
  {trackAsSubmit = false} = {},
): Promise<AppCallResult> {
  const isStillHere = noteStay();
  const result = await requestAction(
    name,
    serverUrl,
    async (client) => ({reply: readReply(await client.executeAppCall(request, trackAsSubmit))}),
    {logoutCheck: 'off'},
  );
  if ('error' in result) {
    return refuse(getErrorMessage(result.error, intl));
  }
  const {reply} = result;
  const type = replyType(reply);
  if (type === ERROR) {
    return {error: reply};
  }
  if (!accepted.includes(type)) {
    return refuse(
      intl.formatMessage(
        {
          id: 'apps.error.responses.unknown_type',
          defaultMessage: 'App response type not supported. Response type: {type}.',
        },
        {type},
      ),
    );
  }
  if (type === NAVIGATE && !reply.navigate_to_url) {
    return refuse(intl.formatMessage(messages.noUrl));
  }
  if (type === NAVIGATE && !isStillHere()) {
    return {data: {...reply, type: OK}};
  }
  if (type !== FORM) {
    return {data: reply};
  }
  const form = cleanForm(reply.form);
  return form?.submit ? {data: {...reply, form}} : refuse(intl.formatMessage(messages.noForm));
}

function refuse(text: string): AppCallResult {
  return {error: {type: ERROR, text}};
}
