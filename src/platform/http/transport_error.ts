/** A request that got no answer, or a download that was refused. */
export class TransportError extends Error {
  constructor(
    message: string,
    readonly status_code?: number,
    cause?: unknown,
  ) {
    super(message, {cause});
    this.name = 'TransportError';
  }
}

export const CANCELLED = 'cancelled';
export const TIMED_OUT = 'The request timed out.';
export const TOO_LONG = 'The answer is too long.';

/** The code of a `CertificateError`. */
export const INVALID_CERTIFICATE = -299;

export function isCancelled(error: unknown): boolean {
  return asTransportError(error).message === CANCELLED;
}

export function isTimedOut(error: unknown): boolean {
  return asTransportError(error).message === TIMED_OUT;
}

export function isTooLong(error: unknown): boolean {
  return asTransportError(error).message === TOO_LONG;
}

/** Whether another attempt would fail in the same way: at a bad certificate, or at an endless answer. */
export function isLasting(error: unknown): boolean {
  return isTooLong(error) || isCertificateFailure(asTransportError(error).message);
}

/** By Android's texts. An `SSLHandshakeException` alone can also mean a line that broke too early. */
export function isCertificateFailure(message: string): boolean {
  return /java\.security\.cert|CertPath|Chain validation|Hostname .* not verified/.test(message);
}

export function refusedDownload(status: number): TransportError {
  return new TransportError(`The download was refused with status ${status}.`, status);
}

export function asTransportError(error: unknown): TransportError {
  if (error instanceof TransportError) {
    return error;
  }
  const hasMessage = typeof error === 'object' && error !== null && 'message' in error;
  return new TransportError(String(hasMessage ? error.message : error), undefined, error);
}
