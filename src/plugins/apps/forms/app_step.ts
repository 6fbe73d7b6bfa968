/*
 * Turns a form that an app has sent into a step that can be submitted, refreshed and searched for
 * options by calling that app. Each action gives a refusal or a result: another step, a list of
 * items, or a `finish` function that shows the answer. A following step is built with the same
 * origin, so context and thread carry over from form to form.
 */
import {defineMessages, type MessageDescriptor} from 'react-intl';

import type {AppCall, AppCallRequest, AppContext, AppForm} from '@/types/app';

import {doAppFetchForm, doAppLookup, doAppSubmit, routeCallReply} from '../calls';
import type {FormStep, FormValues, Recipient, Refusal} from './step';

type Origin = {
  context: AppContext;
  /** The thread in which the app answers. */
  rootId?: string;
};

const messages = defineMessages({
  noLookup: {id: 'apps.error.form.no_lookup', defaultMessage: '`lookup` is not defined.'},
  noSource: {id: 'apps.error.form.no_source', defaultMessage: '`source` is not defined.'},
});

/** A form with which an app has answered. Its values are sent to that app. */
export function appStep(form: AppForm, origin: Origin, {serverUrl, intl}: Recipient): FormStep {
  const {context, rootId} = origin;
  // The later spreads win. The context of the origin replaces one in the call itself, and `more`
  // can add the selected field and the query.
  const request = (call: AppCall | undefined, values: FormValues, more?: Partial<AppCallRequest>) => ({
    ...call,
    context,
    values,
    ...more,
  });
  const next = (given: AppForm) => ({next: appStep(given, origin, {serverUrl, intl})});

  return {
    form,

    async submit(values) {
      const result = await doAppSubmit(serverUrl, request(form.submit, values), intl);
      if ('error' in result) {
        return {refusal: result.error};
      }
      const {data} = result;
      // An answer with another form continues the dialog. Any other answer is held back in
      // `finish`, and nothing of it is shown until the caller runs that function.
      return data.form ? next(data.form) : {finish: () => routeCallReply(serverUrl, data, context, intl, rootId)};
    },

    async refresh({name}, values) {
      if (!form.source) {
        return refuse(messages.noSource);
      }
      const result = await doAppFetchForm(serverUrl, request(form.source, values, {selected_field: name}), intl);
      // When the answer brings no form, the step is built again from the present one.
      return 'error' in result ? {refusal: result.error} : next(result.data.form ?? form);
    },

    async lookUp({name, lookup}, values, query) {
      if (!lookup) {
        return refuse(messages.noLookup);
      }
      const result = await doAppLookup(serverUrl, request(lookup, values, {selected_field: name, query}), intl);
      // An answer without items counts as an empty result, not as a refusal.
      return 'error' in result ? {refusal: result.error} : {items: result.data.data?.items ?? []};
    },
  };

  // Used when the form lacks the call that is needed, before anything is sent. The reason is put
  // into a general message that points to the developer of the app.
  function refuse(reason: MessageDescriptor): Refusal {
    const details = intl.formatMessage(reason);
    const text = intl.formatMessage(
      {
        id: 'apps.error.form.refresh',
        defaultMessage:
          'There has been an error fetching the select fields. Contact the app developer. Details: {details}',
      },
      {details},
    );
    return {refusal: {text}};
  }
}
