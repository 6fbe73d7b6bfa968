import {driver} from './driver';
import {redirectRule} from './messages';

/** A request with the given headers only: no token, no cookie. The system keeps no answer, which would outlast the session. */
export const plainFetch: typeof fetch = (input, init) =>
  driver.fetch(input, {redirect: redirectRule(init?.headers), ...init, credentials: 'omit'});
