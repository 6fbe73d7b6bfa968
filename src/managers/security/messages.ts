export const messages = {
  androidSettings: {id: 'mobile.managed.settings', defaultMessage: 'Go to settings'},
  auth_interrupted_message: {
    id: 'security_manager.auth_interrupted_message',
    defaultMessage: 'Authentication could not be completed. Please try again.',
  },
  biometric_failed: {
    id: 'mobile.managed.biometric_failed',
    defaultMessage: 'Biometric or Passcode authentication failed.',
  },
  blocked_by: {id: 'mobile.managed.blocked_by', defaultMessage: 'Blocked by {vendor}'},
  exit: {id: 'mobile.managed.exit', defaultMessage: 'Exit'},
  jailbreak: {
    id: 'mobile.managed.jailbreak',
    defaultMessage: 'Jailbroken or rooted devices are not trusted by {vendor}.',
  },
  jailbreak_emm: {
    id: 'mobile.managed.jailbreak.emm',
    defaultMessage: 'Jailbroken or rooted devices are not trusted by {vendor}. The app will now close.',
  },
  logout: {id: 'mobile.managed.logout', defaultMessage: 'Logout'},
  not_secured_android: {
    id: 'mobile.managed.not_secured.android',
    defaultMessage: 'This device must be secured with a screen lock to use Tavrinelle.',
  },
  not_secured_vendor_android: {
    id: 'mobile.managed.not_secured.android.vendor',
    defaultMessage: 'This device must be secured with a screen lock to use {vendor}.',
  },
  okay: {id: 'security_manager.okay', defaultMessage: 'Okay'},
  retry: {id: 'mobile.managed.retry', defaultMessage: 'Retry'},
  securedBy: {id: 'mobile.managed.secured_by', defaultMessage: 'Secured by {vendor}'},
  switchServer: {id: 'mobile.managed.switch_server', defaultMessage: 'Switch server'},
};
