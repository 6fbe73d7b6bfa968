export const HEADER_ACCEPT = 'Accept';
export const HEADER_ACCEPT_LANGUAGE = 'Accept-Language';
export const HEADER_AUTH = 'Authorization';
export const HEADER_CACHE_CONTROL = 'Cache-Control';
export const HEADER_DATE = 'Date';
export const HEADER_CONNECTION_ID = 'Connection-Id';
export const HEADER_REQUESTED_WITH = 'X-Requested-With';
export const HEADER_TOKEN = 'Token';
export const HEADER_USER_AGENT = 'User-Agent';
export const HEADER_X_CSRF_TOKEN = 'X-CSRF-Token';
export const HEADER_X_REJECT_REASON = 'X-Reject-Reason';
export const HEADER_X_TAVRINELLE_PREAUTH_SECRET = 'X-Tavrinelle-Preauth-Secret';
export const HEADER_X_TAVRINELLE_SESSION_ATTRIBUTES = 'X-Tavrinelle-Session-Attributes';
export const HEADER_X_VERSION_ID = 'X-Version-Id';

/** The word before the token in the authorisation header. */
export const HEADER_BEARER = 'BEARER';
export const CSRF_COOKIE = 'QXCSRF';

export const PER_PAGE_DEFAULT = 60;
