import {MINUTE} from './durations';
import {nameMirror} from './name_mirror';

export const HTTP_CREATED = 201;
export const HTTP_NO_CONTENT = 204;
export const HTTP_UNAUTHORIZED = 401;
export const HTTP_FORBIDDEN = 403;
export const HTTP_GONE = 410;
export const HTTP_TOO_MANY_REQUESTS = 429;
export const HTTP_NOT_IMPLEMENTED = 501;

/** Events; their payloads stand in `AppEvents`. */
export const CERTIFICATE_ERRORS = nameMirror(['CLIENT_CERTIFICATE_IMPORT_ERROR', 'CLIENT_CERTIFICATE_MISSING']);

/** For names in messages. One message can hold hundreds of them, and all its readers would ask at once. */
export const LOOKUPS_AT_ONCE = 6;

/** Enough for 50 MB on a slow line. */
export const DOWNLOAD_TIMEOUT = 10 * MINUTE;

/** The pause before each further attempt after a failure that may pass. Unit tests shorten them. */
export const RETRY_DELAYS = [500, 1000, 2000];
