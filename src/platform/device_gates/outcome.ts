export enum AuthenticationOutcome {
  Failed = 'Failed',
  Cancelled = 'Cancelled',
  Unavailable = 'Unavailable',
}

export class AuthenticationError extends Error {
  constructor(
    readonly outcome: AuthenticationOutcome,
    reason: string = outcome,
  ) {
    super(`Authentication did not succeed: ${reason}`);
  }
}

export function getAuthenticationOutcome(error: unknown): AuthenticationOutcome {
  return error instanceof AuthenticationError ? error.outcome : AuthenticationOutcome.Unavailable;
}
