/*
 * Turns patterns such as "GET /posts/:postId" into routes and finds the one for a request.
 * Patterns are split into segments once, when a route is made; dispatch splits the request's path
 * the same way and compares them piece by piece. The chosen handler gets the parameters, query and
 * body in one context, to which route adds the session and its user. A handler returns a Reply or
 * plain data, not a promise, since dispatch does not wait.
 */
import type {RawUser} from '@/types/user';

import {requireSession} from '../state/session';
import type {ChatState, Session} from '../state/state';
import {ApiError, invalid} from './errors';
import {Input, Query} from './input';
import {Reply} from './reply';
import {bearerToken, type ReceivedRequest} from './request';

/** A verb and a path in which `:name` stands for one segment: "GET /posts/:postId". */
type Pattern = `${'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'} /${string}`;

/**
 * Collects the parameter names at compile time: "/posts/:postId/files/:fileId" gives "postId" |
 * "fileId", so a handler can read only names that its pattern has.
 */
type ParameterNames<Path> = Path extends `${string}:${infer Rest}`
  ? Rest extends `${infer Name}/${infer Tail}`
    ? Name | ParameterNames<Tail>
    : Rest
  : never;

export type OpenContext<Name extends string = never> = {
  state: ChatState;
  request: ReceivedRequest;
  params: Record<Name, string>;
  query: Query;
  body: Input;
};

export type Context<Name extends string = never> = OpenContext<Name> & {me: RawUser; session: Session};

export type Route = {method: string; segments: string[]; handle: (context: OpenContext<string>) => unknown};

/** A route that needs a session. "me" in place of `:userId` means the user who asks. */
export function route<P extends Pattern>(pattern: P, handle: (context: Context<ParameterNames<P>>) => unknown): Route {
  // The session and user are looked up first, so if either lookup throws, the handler does not
  // run.
  return openRoute(pattern, (context: OpenContext<string>) => {
    const session = requireSession(context.state, bearerToken(context.request.headers));
    const me = context.state.users.require(session.user_id);
    const params = context.params.userId === 'me' ? {...context.params, userId: me.id} : context.params;
    return handle({...context, params, me, session});
  });
}

/** A route that needs no session. */
export function openRoute<P extends Pattern>(
  pattern: P,
  handle: (context: OpenContext<ParameterNames<P>>) => unknown,
): Route {
  const [method, path] = pattern.split(' ');
  return {method, segments: segmentsOf(path), handle};
}

export function under(prefix: string, routes: Route[]): Route[] {
  return routes.map((entry) => ({...entry, segments: [...segmentsOf(prefix), ...entry.segments]}));
}

/** Runs the route that fits best: a word beats a parameter, whatever the order of the routes. */
export function dispatch(routes: Route[], state: ChatState, request: ReceivedRequest): Reply {
  // Decoding comes after splitting, so an encoded slash (%2F) stays inside its segment.
  const segments = segmentsOf(request.path).map(decodeSegment);
  const [best] = routes
    .filter((entry) => entry.method === request.method && fits(entry.segments, segments))
    .sort((a, b) => shapeOf(a).localeCompare(shapeOf(b)));
  if (!best) {
    throw new ApiError(404, 'api.context.404.app_error', `There is no route ${request.method} ${request.path}.`);
  }
  // A multipart body is not JSON. It is kept from Input.parse, and the handler can read it from
  // request.bytes.
  const isForm = request.headers['content-type']?.startsWith('multipart/');
  const result = best.handle({
    state,
    request,
    params: Object.fromEntries(
      best.segments.flatMap((segment, index) => (isParameter(segment) ? [[segment.slice(1), segments[index]]] : [])),
    ),
    query: new Query(request.url.slice(request.path.length)),
    body: Input.parse(isForm ? '' : request.bytes.toString()),
  });
  return result instanceof Reply ? result : new Reply(200, result);
}

function segmentsOf(path: string): string[] {
  // Drops the empty piece before the leading slash: "/posts/7" gives "posts" and "7". A slash at
  // the end adds an empty segment, which no parameter accepts.
  return path.split('/').slice(1);
}

function decodeSegment(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    throw invalid('path');
  }
}

function fits(pattern: string[], segments: string[]): boolean {
  return (
    pattern.length === segments.length &&
    pattern.every((segment, index) => (isParameter(segment) ? segments[index] !== '' : segment === segments[index]))
  );
}

/**
 * Makes a sort key: "/users/me" gives "00" and "/users/:userId" gives "01", so the word comes
 * first. The leftmost difference decides, and routes of equal shape keep their order in the list.
 */
function shapeOf({segments}: Route): string {
  return segments.map((segment) => (isParameter(segment) ? '1' : '0')).join('');
}

function isParameter(segment: string): boolean {
  return segment.startsWith(':');
}
