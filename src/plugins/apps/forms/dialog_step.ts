/*
 * Makes a dialog into a step of a form, whose `submit`, `refresh` and `lookUp` ask the server and
 * turn its reply into a refusal, a next step or the end. Every request is built by `request`;
 * `send` adds the reading of the reply for submitting and refreshing. A step never changes what it
 * holds: the values entered so far are handed to a new `dialogStep` through `next`. That is why a
 * refused step can be sent again as it is.
 */
import {defineMessages, type MessageDescriptor} from 'react-intl';

import {lookupInteractiveDialog, submitInteractiveDialog} from '@/actions/remote/integration';
import type {DialogSubmission, InteractiveDialog, InteractiveDialogConfig} from '@/types/integration';
import {startDetached} from '@/utils/detached';
import {getErrorMessage, isConnectionError} from '@/utils/errors';

import {readDialogReply, readLookupReply} from '../dialog_records';
import {toAppForm, toSubmission, toTexts} from './dialog';
import type {FormStep, FormValues, Recipient, Refusal} from './step';

const messages = defineMessages({
  empty: {id: 'interactive_dialog.no_values', defaultMessage: 'No values to submit'},
  failed: {id: 'interactive_dialog.submission_failed', defaultMessage: 'Submission failed'},
  invalid: {
    id: 'interactive_dialog.submission_failed_validation',
    defaultMessage: 'Submission failed with validation errors',
  },
  offline: {
    id: 'interactive_dialog.submission_failed_network',
    defaultMessage: 'Submission failed due to network error. Please check your connection and try again.',
  },
  notRefreshed: {id: 'interactive_dialog.refresh_failed', defaultMessage: 'Failed to refresh form fields'},
});

/** A dialog that an integration has opened, with what was entered in its `earlier` steps. */
export function dialogStep(
  config: InteractiveDialogConfig,
  recipient: Recipient & {channelId: string},
  earlier: FormValues = {},
): FormStep {
  const {serverUrl, intl, channelId} = recipient;
  const {url, dialog} = config;
  const {elements, callback_id = '', state = ''} = dialog;
  // Decides how `submit` writes the values: with the types of the elements in a first step, as
  // texts once there are earlier values. The step after a refresh counts as a later one too, so a
  // number sent as 12 before would then go out as `'12'`.
  const hasEarlier = Object.keys(earlier).length > 0;

  return {
    form: toAppForm(dialog, earlier),

    async submit(values) {
      // Spread last, the values of this step win over earlier ones of the same name.
      const all = {...earlier, ...values};
      // Counts names, not contents: a form whose fields are all empty texts is still sent.
      if (Object.keys(all).length === 0) {
        return refuse(messages.empty);
      }
      const answer = await send({submission: hasEarlier ? toTexts(all) : toSubmission(all, elements)}, messages.failed);
      if ('refusal' in answer) {
        return answer;
      }
      // A reply without a form means the integration is content, and nothing is left to do on
      // finishing.
      return answer.form ? next(answer.form, all) : {finish: async () => {}};
    },

    async refresh({name = ''}, values) {
      const all = {...earlier, ...values};
      // Unlike `submit`, this sends only values that the present elements know, with their types,
      // even after earlier steps. `selected_field` comes last, so an element of that name can't
      // replace it.
      const submission = {...toSubmission(all, elements), selected_field: name};
      const answer = await send({submission, type: 'refresh'}, messages.notRefreshed);
      if ('refusal' in answer) {
        return answer;
      }
      // A refresh has to bring a form; a reply without one is refused here, where `submit` would
      // finish.
      return answer.form ? next(answer.form, all) : refuse(messages.notRefreshed);
    },

    async lookUp({name}, _values, query) {
      // An element without a source of its own gives an empty list, and no request is made.
      const source = elements?.find((element) => element.name === name)?.data_source_url;
      if (!source) {
        return {items: []};
      }
      // The request goes to the element's source in place of the dialog's `url`, and its
      // submission holds just the field and the typed text.
      const result = await lookupInteractiveDialog(
        serverUrl,
        request({url: source, submission: {selected_field: name, query}}),
      );
      return 'error' in result
        ? {refusal: {text: getErrorMessage(result.error, intl)}}
        : {items: readLookupReply(result.data)};
    },

    cancel: dialog.notify_on_cancel
      ? () => startDetached(submitInteractiveDialog(serverUrl, request({cancelled: true})), 'Cancelling a dialog')
      : undefined,
  };

  function request(more: Partial<DialogSubmission>): DialogSubmission {
    const place = {user_id: '', channel_id: channelId, team_id: ''};
    // `more` has to stay last: it replaces the empty `submission`, the `cancelled` flag and, for
    // lookups, the `url`.
    return {url, callback_id, state, ...place, submission: {}, cancelled: false, ...more};
  }

  async function send(more: Partial<DialogSubmission>, failure: MessageDescriptor) {
    const result = await submitInteractiveDialog(serverUrl, request(more));
    if ('error' in result) {
      // A lost connection gets the same text for submitting and refreshing; `failure` is used for
      // the other errors.
      return refuse(isConnectionError(result.error) ? messages.offline : failure);
    }
    const {error, errors, form} = readDialogReply(result.data);
    // Errors of single fields refuse the step even without an overall `error`, and then the
    // general validation text stands in for it.
    return error || errors ? {refusal: {text: error || intl.formatMessage(messages.invalid), data: {errors}}} : {form};
  }

  function next(form: InteractiveDialog, values: FormValues) {
    // The new form may decide on `notify_on_cancel` itself, since it is spread after the old
    // value. The title is set after the spread, with `||`, so that an empty title falls back as
    // well.
    const following = {notify_on_cancel: dialog.notify_on_cancel, ...form, title: form.title || dialog.title};
    return {next: dialogStep({...config, dialog: following}, recipient, values)};
  }

  function refuse(reason: MessageDescriptor): Refusal {
    return {refusal: {text: intl.formatMessage(reason)}};
  }
}
