import {defineMessages, type IntlShape} from 'react-intl';

import {showAlert} from '@/platform/alerts';

const ALERTS = {
  alreadySignedIn: defineMessages({
    title: {id: 'magic_link.already_logged_in_error.title', defaultMessage: 'Already logged in'},
    text: {
      id: 'magic_link.already_logged_in_error.description',
      defaultMessage: 'You are already logged in to this server. Log out and follow the link again.',
    },
    button: {id: 'magic_link.already_logged_in_error.ok', defaultMessage: 'OK'},
  }),
  noRetrospective: defineMessages({
    title: {id: 'tactoras.retrospective_not_available.title', defaultMessage: 'Tactoras Retrospective not available'},
    text: {
      id: 'tactoras.retrospective_not_available.description',
      defaultMessage:
        'Only Tactora Checklists are available on mobile. To fill the Run Retrospective, please use the desktop or web app.',
    },
    button: {id: 'tactoras.retrospective_not_available.ok', defaultMessage: 'OK'},
  }),
  onlyRuns: defineMessages({
    title: {id: 'tactoras.only_runs_available.title', defaultMessage: 'Tactoras not available'},
    text: {
      id: 'tactoras.only_runs_available.description',
      defaultMessage:
        'Only Tactora Checklists are available on mobile. To access the Tactora, please use the desktop or web app.',
    },
    button: {id: 'tactoras.only_runs_available.ok', defaultMessage: 'OK'},
  }),
  runNotFound: defineMessages({
    title: {id: 'tactoras.fetch_error.title', defaultMessage: 'Unable to open Checklist'},
    text: {
      id: 'tactoras.fetch_error.description',
      defaultMessage: "You don't have permission to view this, or it may no longer exist.",
    },
    button: {id: 'tactoras.fetch_error.OK', defaultMessage: 'Okay'},
  }),
  tactorasOff: defineMessages({
    title: {id: 'tactoras.not_enabled_or_unsupported.title', defaultMessage: 'Tactoras not available'},
    text: {
      id: 'tactoras.not_enabled_or_unsupported.description',
      defaultMessage:
        'Tactoras are either not enabled on this server or the Tactoras version is not supported. Please contact your system administrator.',
    },
    button: {id: 'tactoras.not_enabled_or_unsupported.OK', defaultMessage: 'OK'},
  }),
};

/** Tells why a valid link opens nothing. */
export function alertLinkRefused(intl: IntlShape, reason: keyof typeof ALERTS): void {
  const {title, text, button} = ALERTS[reason];
  showAlert(intl.formatMessage(title), intl.formatMessage(text), [{text: intl.formatMessage(button)}]);
}
