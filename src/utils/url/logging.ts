/** The fixed words of the server's routes. Any other segment of a path may be an id or a name. */
const ROUTE_WORDS = new Set(
  `api v4 users teams scheme name members channels posts reactions commands files preferences hooks incoming
  outgoing oauth apps emoji brand image data_retention jobs plugins roles system timezones schemes
  redirect_location patch mfa password reset send active verify terms_of_service login logout ids usernames me
  username email default sessions revoke all device status search switch authorized authorize deauthorize tokens
  disable enable exists unread invite batch stats import schemeRoles direct group convert view search_autocomplete
  thread info flagged pinned pin unpin opengraph actions thumbnail preview link delete logs ping config client
  license websocket webrtc token regen_token autocomplete execute regen_secret policy type cancel reload
  environment s3_test file caches invalidate database recycle compliance reports cluster ldap test sync saml
  certificate public private idp elasticsearch purge_indexes analytics old webapp fake`.split(/\s+/),
);

/** A request's address without the server, and without the ids, names and query values that no log may hold. */
export function cleanUrlForLogging(baseUrl: string, url: string): string {
  const [path, ...query] = (url.startsWith(baseUrl) ? url.slice(baseUrl.length) : url).split('?');
  const segments = path.split('/').map((segment) => (!segment || ROUTE_WORDS.has(segment) ? segment : '<filtered>'));
  return segments.join('/') + (query.length ? '?<filtered>' : '');
}
