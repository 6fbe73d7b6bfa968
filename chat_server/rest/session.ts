/*
 * Signs users in by password or mailed link, answers what a client asks before login, and keeps
 * session data up to date. Both kinds of login meet in one path: a user is found, must be live,
 * and then gets a session whose token goes into a header and whose CSRF value goes into a cookie.
 * Link tokens wait in state.signInLinks between the login type request that mails them and the
 * login that redeems them.
 */
import {CSRF_COOKIE, HEADER_TOKEN} from '@/constants/headers';
import type {RawUser} from '@/types/user';

import {ApiError} from '../http/errors';
import type {Input} from '../http/input';
import {OK, Reply} from '../http/reply';
import {bearerToken} from '../http/request';
import {openRoute, route} from '../http/router';
import {ownUser} from '../state/access';
import {isLive} from '../state/collections';
import {newToken} from '../state/ids';
import {createSession, sendMail, sessionsOf} from '../state/session';
import type {ChatState} from '../state/state';

export const sessionRoutes = [
  openRoute('POST /users/login', ({state, body}) => {
    // A link token takes precedence: when the body holds one, the id, login_id, password and MFA
    // code are not read.
    const linkToken = body.field('magic_link_token').text('');
    const user = linkToken ? userOfLink(state, linkToken) : userOfPassword(state, body);
    if (!isLive(user)) {
      throw new ApiError(
        401,
        'api.user.login.inactive.app_error',
        'Login failed because your account has been deactivated.',
      );
    }
    const {token, props} = createSession(state, user.id, body.field('device_id').text(''));
    return new Reply(200, user, {[HEADER_TOKEN]: token, 'Set-Cookie': `${CSRF_COOKIE}=${props?.csrf}; Path=/`});
  }),

  openRoute('POST /users/login/type', ({state, body}) => {
    // Asking for the login type already mails the link when a live user's credentials say so. An
    // unknown login_id gets an empty auth_service and is_deactivated false instead of an error.
    const user = findByLoginId(state, body.field('login_id').text());
    const getsLink = user && isLive(user) && state.credentials.get(user.id)?.signsInByLink;
    if (getsLink) {
      sendSignInLink(state, user);
    }
    return {auth_service: getsLink ? 'magic_link' : '', is_deactivated: Boolean(user?.delete_at)};
  }),

  openRoute('POST /users/mfa', ({state, body}) => {
    const user = findByLoginId(state, body.field('login_id').text());
    return {mfa_required: Boolean(user && state.credentials.get(user.id)?.mfaCode)};
  }),

  // The answer is the same for an unknown address, so that nobody can find out who has an account.
  openRoute('POST /users/password/reset/send', ({state, body}) => {
    const user = findByLoginId(state, body.field('email').text());
    if (user) {
      sendMail(state, {to: user.email, subject: 'Reset your password'});
    }
    return OK;
  }),

  openRoute('POST /users/logout', ({state, request}) => {
    state.sessions.delete(bearerToken(request.headers));
    return OK;
  }),

  route('GET /users/:userId/sessions', (context) =>
    sessionsOf(context.state, ownUser(context).id).map((session) => ({...session, token: ''})),
  ),

  route('PUT /users/sessions/device', ({session, body}) => {
    // An empty device_id keeps the stored one, and spreading the old props first keeps those that
    // this request does not name.
    session.device_id = body.field('device_id').text('') || session.device_id;
    session.props = {...session.props, ...body.textFields('device_notification_disabled', 'mobile_version')};
    return OK;
  }),

  route('GET /users/sessions/attributes/manifest', ({state}) => state.sessionAttributes),
];

function userOfPassword(state: ChatState, body: Input): RawUser {
  const user = state.users.get(body.field('id').text('')) ?? findByLoginId(state, body.field('login_id').text(''));
  const credentials = user && state.credentials.get(user.id);
  // A user without credentials compares as undefined, which never equals a text, and is refused
  // here; the MFA check below relies on that.
  if (!user || credentials?.password !== body.field('password').text('')) {
    const message = 'Enter a valid email or username and/or password.';
    throw new ApiError(401, 'api.user.login.invalid_credentials_email_username', message);
  }
  // The code is checked after the password. No code gives 400, so the client can ask for one; a
  // wrong code gives 401.
  const code = body.field('token').text('');
  if (credentials.mfaCode && code !== credentials.mfaCode) {
    throw code
      ? new ApiError(401, 'api.user.check_user_mfa.bad_code.app_error', 'Invalid MFA token.')
      : new ApiError(400, 'mfa.validate_token.authenticate.app_error', 'Enter the code of your authenticator.');
  }
  return user;
}

function userOfLink(state: ChatState, token: string): RawUser {
  const userId = state.signInLinks.get(token);
  if (!userId) {
    throw new ApiError(401, 'api.user.login.magic_link.app_error', 'This link is invalid or has been used.');
  }
  // Deleting the token before the login goes on makes the link work once.
  state.signInLinks.delete(token);
  return state.users.require(userId);
}

function findByLoginId(state: ChatState, loginId: string): RawUser | undefined {
  // Only the typed value is trimmed and lowercased, so usernames and emails must be stored in
  // lower case to match.
  const wanted = loginId.trim().toLowerCase();
  return state.users.all().find((user) => !user.is_bot && [user.username, user.email].includes(wanted));
}

function sendSignInLink(state: ChatState, user: RawUser): void {
  const token = newToken();
  state.signInLinks.set(token, user.id);
  sendMail(state, {
    to: user.email,
    subject: 'Your sign-in link',
    link: `${state.config.SiteURL}/login/one_time_link?t=${token}`,
  });
}
