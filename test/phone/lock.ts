/**
 * As LocalAuthenticationModule.kt with the system's BiometricPrompt. A prompt that is asked for behind another app
 * neither shows nor ends, and all later ones are refused until somebody cancels it.
 */
export function createLock(isInFront: () => boolean) {
  let cancel: (() => void) | undefined;
  const lock = {
    /** Runs whenever the app asks whether the phone has a lock. */
    onProbe() {},
    hasLostPrompt: () => Boolean(cancel),
  };
  return {
    lock,
    module: {
      getEnrolledLevelAsync() {
        lock.onProbe();
        return 3;
      },
      authenticateAsync() {
        if (cancel) {
          return {success: false, error: 'app_cancel'};
        }
        return isInFront()
          ? {success: true}
          : new Promise((resolve) => (cancel = () => resolve({success: false, error: 'user_cancel'})));
      },
      cancelAuthenticate() {
        cancel?.();
        cancel = undefined;
      },
    },
  };
}
