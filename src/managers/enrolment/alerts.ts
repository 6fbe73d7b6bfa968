import type {MessageDescriptor} from 'react-intl';

import {askUser, askYesOrNo} from '@/managers/alerts';
import {type Answer, buildSecurityAlertOptions, showSecurityAlert} from '@/managers/security/alerts';
import {messages as gateMessages} from '@/managers/security/messages';
import {getIntlShape} from '@/utils/intl';

import {messages} from './messages';
import {type ComplianceFailure, IntuneAuthRequiredReasons} from './types';

// Each alert resolves when the user has closed it.

const COMPLIANCE_TEXTS = new Map([
  ['network_failure', messages.compliance_network_failure],
  ['not_compliant', messages.compliance_not_compliant],
  ['user_cancelled', messages.compliance_user_cancelled],
]);

export function showAuthenticationRequiredAlert(reason: string, locale?: string) {
  switch (reason) {
    case IntuneAuthRequiredReasons.CONSENT_DENIED:
      return inform(messages.consent_denied_title, messages.consent_denied_message, locale);
    case IntuneAuthRequiredReasons.AUTH_FAILED:
      return inform(messages.authentication_failed_title, messages.authentication_failed_message, locale);
    default:
      return inform(messages.authentication_required_title, messages.authentication_required_message, locale);
  }
}

export function showConditionalAccessAlert(locale?: string) {
  return inform(messages.access_blocked_title, messages.access_blocked_message, locale);
}

export function showIdentitySwitchRequiredAlert(locale?: string) {
  return inform(messages.identity_switch_required_title, messages.identity_switch_required_message, locale);
}

export function showMAMEnrollmentFailedAlert(locale?: string) {
  return inform(messages.mam_enrollment_failed_title, messages.mam_enrollment_failed_message, locale);
}

export function showMAMComplianceFailedAlert({errorTitle, errorMessage, reason}: ComplianceFailure, locale?: string) {
  const {formatMessage} = getIntlShape(locale);
  return askUser(
    errorTitle || formatMessage(messages.compliance_alert_title),
    errorMessage || formatMessage(COMPLIANCE_TEXTS.get(reason) ?? messages.compliance_service_failure),
    [{text: formatMessage(gateMessages.okay)}],
  );
}

/** Whether the user wants to enrol. */
export function showMAMEnrollmentRequiredAlert(name?: string, locale?: string): Promise<boolean> {
  const intl = getIntlShape(locale);
  return askYesOrNo(intl, {
    title: messages.mam_enrollment_required_title,
    question: intl.formatMessage(messages.mam_enrollment_required_message, {
      organization: name || yourOrganization(locale),
    }),
    no: messages.cancel,
    yes: messages.enroll_now,
  });
}

export async function showMAMDeclinedAlert(serverUrl: string, name?: string, locale?: string): Promise<Answer> {
  const {mam_declined_title: title, mam_declined_message: message} = messages;
  const choices = await buildSecurityAlertOptions(serverUrl, {canRetry: true});
  return showSecurityAlert({title, message, name: name || yourOrganization(locale), locale}, choices);
}

export async function showBiometricFailureAlertForOrganization(serverUrl: string, locale?: string): Promise<Answer> {
  const alert = {message: gateMessages.biometric_failed, name: yourOrganization(locale), locale};
  return showSecurityAlert(alert, await buildSecurityAlertOptions(serverUrl, {canRetry: true}));
}

function inform(title: MessageDescriptor, message: MessageDescriptor, locale?: string) {
  return showSecurityAlert({title, message, locale}, [{label: gateMessages.okay}]);
}

function yourOrganization(locale?: string) {
  return getIntlShape(locale).formatMessage(messages.organization);
}
