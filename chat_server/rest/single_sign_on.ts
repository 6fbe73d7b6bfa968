import {createHash} from 'node:crypto';

import {STAFF_TICKET_ROUTE} from '@/constants/staff_login';

import {ApiError, invalid} from '../http/errors';
import {Reply} from '../http/reply';
import {type OpenContext, openRoute} from '../http/router';
import {isLive} from '../state/collections';
import {newToken} from '../state/ids';
import {createSession} from '../state/session';

/** After the sign-on, only these may be opened: the app on a phone, or a page of this machine. */
const ALLOWED_REDIRECT = /^(tavrinelle-auth(-beta)?:\/\/|http:\/\/(localhost|127\.0\.0\.1)(:\d+)?\/)[\w\-./?=&%()]*$/;

/** The server plays the identity provider too: its page asks who you are, and believes you. */
export const singleSignOnPages = [
  openRoute('POST /oauth/intune', () => {
    throw new ApiError(400, 'api.user.login_by_intune.not_available.app_error', 'This server has no Intune sign-in.');
  }),
  // No staff app issues tickets here. Whoever wants to try one puts it into `loginCodes`.
  openRoute(`POST ${STAFF_TICKET_ROUTE}`, (context) => {
    const waiting = redeem(context, 'ticket');
    return waiting
      ? sessionFor(context, waiting.userId)
      : new Reply(401, {error: 'The ticket is invalid or has been used'});
  }),
  openRoute('GET /login/sso/saml', providerPage),
  openRoute('GET /oauth/:service/mobile_login', providerPage),
  openRoute('GET /login/sso/complete', (context) => {
    const target = redirectTarget(context);
    const answer = new URLSearchParams({...proofOfSignIn(context), srv: `http://${context.request.headers.host}`});
    return new Reply(302, undefined, {Location: `${target}${target.includes('?') ? '&' : '?'}${answer.toString()}`});
  }),
];

export const singleSignOnRoutes = [
  openRoute('POST /users/login/sso/code-exchange', (context) => {
    const waiting = redeem(context, 'login_code');
    if (waiting?.state !== context.body.field('state').text()) {
      throw new ApiError(400, 'api.oauth.code_exchange.app_error', 'The login code is invalid or has been used.');
    }
    return sessionFor(context, waiting.userId);
  }),
];

/** A code can be used once, and only by whoever holds the verifier of its challenge. */
function redeem({state, body}: OpenContext, field: string) {
  const code = body.field(field).text();
  const waiting = state.loginCodes.get(code);
  state.loginCodes.delete(code);
  const challenge = createHash('sha256').update(body.field('code_verifier').text()).digest('base64url');
  return waiting?.challenge === challenge ? waiting : undefined;
}

function sessionFor({state}: OpenContext, userId: string) {
  const {token, props} = createSession(state, userId);
  return {token, csrf: props?.csrf};
}

function providerPage(context: OpenContext): Reply {
  redirectTarget(context);
  const people = context.state.users.all().filter((user) => isLive(user) && !user.is_bot);
  const links = people.map(({id, username, first_name, last_name}) => {
    const address = `/login/sso/complete?user_id=${encodeURIComponent(id)}&${context.query.parameters.toString()}`;
    return `<a href="${escape(address)}">${escape(`${first_name} ${last_name}`)} <small>@${escape(username)}</small></a>`;
  });
  const page = `<!doctype html>
<html lang="en">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Single sign-on</title>
<style>
  body {font: 16px system-ui, sans-serif; color: #3f4350; max-width: 360px; margin: 40px auto; padding: 0 20px}
  a {display: block; margin: 8px 0; padding: 12px 16px; border: 1px solid #d5d7de; border-radius: 8px; color: #1c58d9; text-decoration: none}
  small {color: #6b6f7b}
</style>
<h1>Who are you?</h1>
<p>This practice server takes your word for it.</p>
${links.join('\n')}`;
  return new Reply(200, Buffer.from(page), {'Content-Type': 'text/html; charset=utf-8'});
}

function redirectTarget({query}: OpenContext): string {
  if (!ALLOWED_REDIRECT.test(query.text('redirect_to'))) {
    throw invalid('redirect_to');
  }
  return query.text('redirect_to');
}

/** A client that sent a challenge gets a code to exchange; an older one gets its session at once. */
function proofOfSignIn({state, query}: OpenContext): Record<string, string> {
  const userId = state.users.require(query.text('user_id')).id;
  const challenge = query.text('code_challenge');
  if (!challenge) {
    const {token, props} = createSession(state, userId);
    return {QXAUTHTOKEN: token, QXCSRF: props?.csrf ?? ''};
  }
  const code = newToken();
  state.loginCodes.set(code, {userId, challenge, state: query.text('state')});
  return {login_code: code};
}

function escape(text: string): string {
  return text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);
}
