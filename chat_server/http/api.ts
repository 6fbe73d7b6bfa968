import type {IncomingMessage, ServerResponse} from 'node:http';

import {
  HEADER_CACHE_CONTROL,
  HEADER_DATE,
  HEADER_TOKEN,
  HEADER_X_REJECT_REASON,
  HEADER_X_TAVRINELLE_PREAUTH_SECRET,
  HEADER_X_VERSION_ID,
} from '@/constants/headers';

import {ROUTES} from '../rest/routes';
import {renewToken} from '../state/session';
import type {ChatState} from '../state/state';
import type {Fate} from './controls';
import {ApiError} from './errors';
import {Reply} from './reply';
import {bearerToken, describeRequest, readBody, type ReceivedRequest} from './request';
import {dispatch} from './router';

const FORM_OVERHEAD = 1024 * 1024;
const EXPOSED_HEADERS = [HEADER_TOKEN, HEADER_X_VERSION_ID, HEADER_X_REJECT_REASON, HEADER_CACHE_CONTROL, HEADER_DATE];

export async function serveApi(
  state: ChatState,
  message: IncomingMessage,
  response: ServerResponse,
  decide: (request: ReceivedRequest) => Promise<Fate>,
  stateFor: (request: ReceivedRequest) => ChatState,
): Promise<void> {
  allowOtherOrigins(message, response);
  if (message.method === 'OPTIONS') {
    return new Reply(204).send(response);
  }
  response.setHeader(HEADER_X_VERSION_ID, state.config.Version ?? '');
  // Node would give the real time, even where a test has moved the clock.
  response.setHeader('Date', new Date().toUTCString());

  const bytes = await readBody(message, Number(state.config.MaxFileSize ?? Infinity) + FORM_OVERHEAD);
  const request = describeRequest(message, bytes);
  const fate = await decide(request);
  if (fate instanceof Reply) {
    return fate.send(response);
  }
  if (fate === 'handle' || typeof fate === 'function') {
    const reply = bytes ? await answer(stateFor(request), request) : tooLarge();
    await (typeof fate === 'function' ? fate() : undefined);
    // Clients do not read the headers when they load pictures and files, so a new token would be lost there.
    const canTell = request.method === 'GET' && !Buffer.isBuffer(reply.body);
    const token = canTell && renewToken(state, bearerToken(request.headers));
    if (token) {
      response.setHeader(HEADER_TOKEN, token);
    }
    return reply.send(response);
  }
  if (fate === 'lose answer' && bytes) {
    // One byte is sent before the line breaks. If none came, a browser would repeat the request without telling the
    // app.
    const {status} = await answer(stateFor(request), request);
    response.writeHead(status, {'Content-Type': 'application/json', 'Content-Length': 2});
    response.write('{', () => response.destroy());
    return;
  }
  response.destroy();
}

/** Sessions travel in a header, never in a cookie, so a foreign page gains nothing by being let in. */
function allowOtherOrigins({headers}: IncomingMessage, response: ServerResponse): void {
  response.setHeader('Access-Control-Allow-Origin', '*');
  response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, PATCH, DELETE');
  response.setHeader('Access-Control-Allow-Headers', headers['access-control-request-headers'] ?? '');
  response.setHeader('Access-Control-Expose-Headers', EXPOSED_HEADERS.join(', '));
  response.setHeader('Access-Control-Max-Age', '600');
  response.setHeader('Cross-Origin-Resource-Policy', 'cross-origin');
}

async function answer(state: ChatState, request: ReceivedRequest): Promise<Reply> {
  const secret = request.headers[HEADER_X_TAVRINELLE_PREAUTH_SECRET.toLowerCase()];
  if (state.preauthSecret && secret !== state.preauthSecret) {
    const error = new ApiError(403, 'api.context.preauth.app_error', 'This server wants its authentication secret.');
    return new Reply(error.status, error, {[HEADER_X_REJECT_REASON]: 'pre-auth'});
  }
  try {
    const {status, body, headers} = dispatch(ROUTES, state, request);
    return new Reply(status, await body, headers);
  } catch (error) {
    if (error instanceof ApiError) {
      return new Reply(error.status, error);
    }
    console.error(`The practice server failed at ${request.method} ${request.path}:`, error);
    return new Reply(500, new ApiError(500, 'api.context.internal.app_error', 'Something went wrong on the server.'));
  }
}

function tooLarge(): Reply {
  return new Reply(413, new ApiError(413, 'api.context.request_body_too_large.app_error', 'The request is too large.'));
}
