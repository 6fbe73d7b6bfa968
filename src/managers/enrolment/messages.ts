export const messages = {
  access_blocked_message: {
    id: 'security_manager.access_blocked_message',
    defaultMessage:
      'Your organization has blocked access to this app. Please contact your IT administrator for assistance.',
  },
  access_blocked_title: {id: 'security_manager.access_blocked_title', defaultMessage: 'Access Blocked'},
  authentication_failed_message: {
    id: 'security_manager.authentication_failed_message',
    defaultMessage:
      'Authentication failed. The affected accounts have been unenrolled and signed out. Please contact your IT administrator.',
  },
  authentication_failed_title: {
    id: 'security_manager.authentication_failed_title',
    defaultMessage: 'Authentication Failed',
  },
  authentication_required_message: {
    id: 'security_manager.authentication_required_message',
    defaultMessage:
      'Your organization requires you to sign in again to continue using Intune-managed accounts. The affected accounts have been unenrolled and signed out.',
  },
  authentication_required_title: {
    id: 'security_manager.authentication_required_title',
    defaultMessage: 'Authentication Required',
  },
  cancel: {id: 'security_manager.cancel', defaultMessage: 'Cancel'},
  compliance_alert_title: {id: 'mobile.intune.compliance.alert_title', defaultMessage: 'App Protection Required'},
  compliance_network_failure: {
    id: 'mobile.intune.compliance.network_failure',
    defaultMessage: 'Could not reach the Intune service. Check your network and try again.',
  },
  compliance_not_compliant: {
    id: 'mobile.intune.compliance.not_compliant',
    defaultMessage: "Your device doesn't meet the required app protection policy.",
  },
  compliance_service_failure: {
    id: 'mobile.intune.compliance.service_failure',
    defaultMessage: 'Intune service error. Please try again later.',
  },
  compliance_user_cancelled: {
    id: 'mobile.intune.compliance.user_cancelled',
    defaultMessage: 'Login was canceled. Please try again.',
  },
  consent_denied_message: {
    id: 'security_manager.consent_denied_message',
    defaultMessage:
      'You denied consent for Intune management. The affected accounts have been unenrolled and signed out.',
  },
  consent_denied_title: {id: 'security_manager.consent_denied_title', defaultMessage: 'Consent Denied'},
  enroll_now: {id: 'security_manager.enroll_now', defaultMessage: 'Enroll Now'},
  identity_switch_required_message: {
    id: 'security_manager.identity_switch_required_message',
    defaultMessage:
      'Your organization requires you to switch accounts to continue using this app. Please contact your IT administrator for assistance.',
  },
  identity_switch_required_title: {
    id: 'security_manager.identity_switch_required_title',
    defaultMessage: 'Identity Switch Required',
  },
  mam_declined_message: {
    id: 'security_manager.mam_declined_message',
    defaultMessage: '{organization} requires enrollment in Microsoft Intune. You can retry enrollment or logout.',
  },
  mam_declined_title: {id: 'security_manager.mam_declined_title', defaultMessage: 'Enrollment Declined'},
  mam_enrollment_failed_message: {
    id: 'security_manager.mam_enrollment_failed_message',
    defaultMessage: 'Failed to enroll in Microsoft Intune. You will be logged out.',
  },
  mam_enrollment_failed_title: {
    id: 'security_manager.mam_enrollment_failed_title',
    defaultMessage: 'Enrollment Failed',
  },
  mam_enrollment_required_message: {
    id: 'security_manager.mam_enrollment_required_message',
    defaultMessage: '{organization} requires enrollment in Microsoft Intune to protect corporate data.',
  },
  mam_enrollment_required_title: {
    id: 'security_manager.mam_enrollment_required_title',
    defaultMessage: 'Enrollment Required',
  },
  organization: {id: 'security_manager.your_organization', defaultMessage: 'your organization'},
};
