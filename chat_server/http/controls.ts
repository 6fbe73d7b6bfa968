import {STATUS_CODES} from 'node:http';

import {ApiError} from './errors';
import {ProxyPage, Reply} from './reply';
import type {ReceivedRequest} from './request';

/** A text or pattern is looked for in "VERB /path?query". Without a match, a control holds for every request. */
type Match = string | RegExp | ((request: ReceivedRequest) => boolean);

type Limit = {/** How many requests it holds for; without it, until it is lifted. */ times?: number};

type Answer = Limit & {id?: string; message?: string; body?: unknown; headers?: Record<string, string>};

const PROXY_LOGIN = '/login/sso/proxy';

/**
 * What happens to a request: the route answers it, a given reply does, or the line breaks before or after the route.
 * With a function that returns a promise, the route handles the request at once, and the answer waits for the promise.
 */
export type Fate = 'handle' | 'drop' | 'lose answer' | Reply | (() => Promise<unknown>);

type Rule = {match?: Match; left: number; decide: () => Fate | Promise<Fate>; onLift?: () => void};

/** Lets a test disturb the line between client and server, and see what was sent. The newest control wins. */
export function createControls() {
  const requests: string[] = [];
  const received: ReceivedRequest[] = [];
  const rules = new Set<Rule>();
  const watchers = new Set<(request: ReceivedRequest) => void>();

  /** Gives the function that lifts the rule. */
  function add(rule: Rule): () => void {
    rules.add(rule);
    return () => {
      rules.delete(rule);
      rule.onLift?.();
    };
  }

  const controls = {
    /** "VERB /path" of each request so far, without its query. The websocket is not among them. */
    requests,
    /** The same requests with query, headers and body. */
    received,

    /**
     * Refuses with this status, or answers with the given body. A success without a body leaves the answer to the
     * route.
     */
    answerWith: (status: number, match?: Match, {times = Infinity, ...answer}: Answer = {}) =>
      add({match, left: times, decide: () => fateOfAnswer(status, answer)}),

    /**
     * Puts a proxy before the server that answers with a page of its own, so that the server hears nothing. A 302 leads
     * to the proxy's login.
     */
    answerByProxy: (status: number, match?: Match, {times = Infinity}: Limit = {}) =>
      add({match, left: times, decide: () => new ProxyPage(status, status === 302 ? {Location: PROXY_LOGIN} : {})}),

    /** Holds requests back until the returned function is called; then they are handled. */
    stall: (match?: Match, {times = Infinity}: Limit = {}) => {
      let release = () => {};
      const released = new Promise<Fate>((resolve) => {
        release = () => resolve('handle');
      });
      return add({match, left: times, decide: () => released, onLift: release});
    },

    /** Handles requests at once, but holds their answers back until the returned function is called. */
    delayAnswer: (match?: Match, {times = Infinity}: Limit = {}) => {
      let release = () => {};
      const released = new Promise<void>((resolve) => {
        release = resolve;
      });
      return add({match, left: times, decide: () => () => released, onLift: release});
    },

    /** Breaks the line before the request is handled. */
    drop: (match?: Match, {times = Infinity}: Limit = {}) => add({match, left: times, decide: () => 'drop'}),

    /** Handles the request, then breaks the line instead of answering. */
    loseAnswer: (match?: Match, {times = Infinity}: Limit = {}) =>
      add({match, left: times, decide: () => 'lose answer'}),

    /** The first request that matches, whether it has come already or is still to come. */
    waitForRequest: (match?: Match) =>
      new Promise<ReceivedRequest>((resolve) => {
        const watch = (request: ReceivedRequest) => {
          if (matches(match, request)) {
            watchers.delete(watch);
            resolve(request);
          }
        };
        watchers.add(watch);
        received.forEach(watch);
      }),

    /** Lifts every control and forgets the requests so far. */
    reset: () => {
      rules.forEach((rule) => rule.onLift?.());
      rules.clear();
      requests.length = 0;
      received.length = 0;
    },
  };

  function record(request: ReceivedRequest): void {
    requests.push(`${request.method} ${request.path}`);
    received.push(request);
    watchers.forEach((watch) => watch(request));
  }

  async function fateOf(request: ReceivedRequest): Promise<Fate> {
    if (request.path === PROXY_LOGIN) {
      return new ProxyPage(200);
    }
    const rule = [...rules].findLast(({match, left}) => left > 0 && matches(match, request));
    if (!rule) {
      return 'handle';
    }
    rule.left -= 1;
    return rule.decide();
  }

  return {controls, record, fateOf};
}

function fateOfAnswer(status: number, {id = 'practice.refused.app_error', message, body, headers}: Answer): Fate {
  if (body !== undefined) {
    return new Reply(status, body, headers);
  }
  return status < 300
    ? 'handle'
    : new Reply(status, new ApiError(status, id, message ?? `${STATUS_CODES[status]}`), headers);
}

function matches(match: Match | undefined, request: ReceivedRequest): boolean {
  if (typeof match === 'function') {
    return match(request);
  }
  const line = `${request.method} ${request.url}`;
  return typeof match === 'object' ? match.test(line) : line.includes(match ?? '');
}
