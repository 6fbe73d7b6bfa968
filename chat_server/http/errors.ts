/** A refusal, in the form in which it reaches the client. */
export class ApiError extends Error {
  readonly status: number;
  readonly id: string;

  constructor(status: number, id: string, message: string) {
    super(message);
    this.status = status;
    this.id = id;
  }

  toJSON() {
    return {id: this.id, message: this.message, detailed_error: '', status_code: this.status};
  }
}

export function invalid(name: string): ApiError {
  return new ApiError(400, 'api.context.invalid_param.app_error', `Invalid or missing ${name} in the request.`);
}

export function sessionExpired(): ApiError {
  return new ApiError(401, 'api.context.session_expired.app_error', 'Invalid or expired session, please login again.');
}

export function forbidden(): ApiError {
  return new ApiError(403, 'api.context.permissions.app_error', 'You do not have the appropriate permissions.');
}

export function notFound(subject: string): ApiError {
  return new ApiError(404, `app.${subject}.get.app_error`, `Unable to find the ${subject.replaceAll('_', ' ')}.`);
}

export function found<T>(value: T | undefined, subject: string): T {
  if (value === undefined) {
    throw notFound(subject);
  }
  return value;
}
