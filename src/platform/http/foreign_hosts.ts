import {driver} from './driver';
import {Operation} from './operation';
import {isWebAddress, type PageInfo, readPageHead} from './page_head';
import {plainFetch} from './plain_fetch';
import {readText} from './read_text';
import {TransportError} from './transport_error';
import type {HttpHeaders} from './types';

const TIME_LIMIT = 20_000;
const MAX_REDIRECTS = 20;
const MAX_PAGE_BYTES = 512 * 1024;

type Redirects = {url: string; redirectUrls: string[]};

/** Where an address leads. Any status is an answer. */
export function followRedirects(url: string, headers?: HttpHeaders): Promise<Redirects> {
  return visit(url, (signal) =>
    driver.showsRedirects ? followEach(url, headers, signal) : followBlindly(url, signal),
  );
}

export function pageInfo(url: string): Promise<PageInfo> {
  return visit(url, async (signal) => {
    const response = await plainFetch(url, {signal});
    if (!response.ok) {
      throw new TransportError(`The page answered with status ${response.status}.`, response.status);
    }
    const {text} = await readText(response, MAX_PAGE_BYTES);
    return readPageHead(text, response.url || url);
  });
}

function visit<Result>(url: string, work: (signal: AbortSignal) => Promise<Result>): Promise<Result> {
  const operation = new Operation();
  return operation.run(async () => {
    refuseOtherSchemes(url);
    operation.limitTo(TIME_LIMIT);
    return work(operation.signal);
  });
}

async function followEach(start: string, headers: HttpHeaders | undefined, signal: AbortSignal): Promise<Redirects> {
  const redirectUrls: string[] = [];
  while (redirectUrls.length <= MAX_REDIRECTS) {
    const url = redirectUrls.at(-1) ?? start;
    refuseOtherSchemes(url);

    // The headers may hold a secret, which is meant for the host that was asked for.
    const isAskedHost = new URL(url).origin === new URL(start).origin;
    const response = await plainFetch(url, {
      method: 'HEAD',
      redirect: 'manual',
      headers: isAskedHost ? headers : {},
      signal,
    });
    const location = response.status >= 300 && response.status < 400 && response.headers.get('location');
    if (!location) {
      return {url, redirectUrls};
    }
    redirectUrls.push(new URL(location, url).href);
  }
  throw new TransportError('The address redirects too often.');
}

/** About another origin, a browser only tells that it has answered. */
async function followBlindly(start: string, signal: AbortSignal): Promise<Redirects> {
  const {redirected, url} = await plainFetch(start, {method: 'HEAD', mode: 'no-cors', signal});
  return redirected ? {url, redirectUrls: [url]} : {url: start, redirectUrls: []};
}

function refuseOtherSchemes(url: string) {
  if (!isWebAddress(url)) {
    throw new TransportError('Only web addresses can be looked up.');
  }
}
