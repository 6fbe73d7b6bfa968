import type {SecurePdfViewProps} from '.';

type PasswordEvents = Pick<
  SecurePdfViewProps,
  'onPasswordRequired' | 'onPasswordFailed' | 'onPasswordFailureLimitReached'
>;

const MAX_ATTEMPTS = 5;

/** By file, until the app ends: opening the file again gives no new attempts. */
const failures = new Map<string, number>();

/** A reader asks for the password when it opens the file, and once more after each wrong one. */
export function reportPasswordDemand(source: string, wasTried: boolean, events: PasswordEvents): void {
  const failed = (failures.get(source) ?? 0) + (wasTried ? 1 : 0);
  failures.set(source, failed);
  const remainingAttempts = MAX_ATTEMPTS - failed;
  if (remainingAttempts <= 0) {
    events.onPasswordFailureLimitReached({maxAttempts: MAX_ATTEMPTS});
  } else if (wasTried) {
    events.onPasswordFailed({remainingAttempts});
  } else {
    events.onPasswordRequired({maxAttempts: MAX_ATTEMPTS, remainingAttempts});
  }
}

export function forgetFailures(source: string): void {
  failures.delete(source);
}
