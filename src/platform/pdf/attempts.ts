import type {SecurePdfViewProps} from '.';

type PasswordEvents = Pick<
  SecurePdfViewProps,
  'onPasswordRequired' | 'onPasswordFailed' | 'onPasswordFailureLimitReached'
>;

/** The count starts again whenever a file is opened. */
const MAX_ATTEMPTS = 5;

/** A reader asks for the password when it opens the file, and once more after each wrong one. */
export function reportPasswordDemand(failed: number, events: PasswordEvents): void {
  const remainingAttempts = MAX_ATTEMPTS - failed;
  if (remainingAttempts <= 0) {
    events.onPasswordFailureLimitReached({maxAttempts: MAX_ATTEMPTS});
  } else if (failed > 0) {
    events.onPasswordFailed({remainingAttempts});
  } else {
    events.onPasswordRequired({maxAttempts: MAX_ATTEMPTS, remainingAttempts});
  }
}
