import {driver} from './driver';
import {redirectRule} from './messages';

/** A request with the given headers only: no token or cookie. No answer is kept, since it would outlast the session. */
export const plainFetch: typeof fetch = (input, init) =>
  driver.fetch(input, {redirect: redirectRule(init?.headers), ...init, credentials: 'omit'});
