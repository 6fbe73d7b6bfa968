import {HTTP_UNAUTHORIZED} from '@/constants/network';
import {uuidV4} from '@/platform/crypto';
import {files} from '@/platform/files';
import {folderOf, plainPath} from '@/platform/files/paths';
import {network} from '@/platform/network';
import {fewInTurn} from '@/utils/in_order';
import {isRecord} from '@/utils/type_tests';

import {inAttempts, repeatWhileRefused, unlessSilent} from './attempts';
import {rememberCookies} from './cookies';
import {driver} from './driver';
import {encodeBody, mergeHeaders, parseBody, readAnswer, redirectRule} from './messages';
import {Operation} from './operation';
import {plainFetch} from './plain_fetch';
import {sessionAttributeHeaders} from './session_attributes';
import {type ProgressListener, startTransfer, type Transfer} from './transfer';
import {
  asTransportError,
  CANCELLED,
  INVALID_CERTIFICATE,
  isCertificateFailure,
  TransportError,
} from './transport_error';
import type {
  DownloadOptions,
  FileRequest,
  HttpAnswer,
  HttpClient,
  HttpConfig,
  HttpHeaders,
  HttpMethod,
  RequestOptions,
  UploadAnswer,
  UploadOptions,
} from './types';

const REQUEST_TIMEOUT = 60_000;
const RESOURCE_TIMEOUT = 600_000;
const CONNECTIVITY_CHECK_INTERVAL = 500;

/**
 * How long each of the first attempts to read something waits for an answer. After a gap in the network, an old
 * connection often stays silent for ever, while a new one is answered at once. A server that has just been slow gets
 * more time: it does not notice that nobody waits any more, and with everything asked twice it may never catch up.
 */
const PATIENCE = [8_000, 16_000];

const LONGEST_PAGE = 1024 * 1024;

/**
 * A transfer whose connection has died begins anew. An upload may do so, too: if both arrive, nobody sees the first. A
 * server can take some seconds to store a large file. The second attempt has the time that the caller gives.
 */
const TRANSFER_SILENCES = [30_000, RESOURCE_TIMEOUT];

/** More at a time would share a narrow line so thinly that some make no progress for minutes. */
const uploadInTurn = fewInTurn(2, RESOURCE_TIMEOUT);

// Never a POST that changes something: a message could be sent twice, or a channel with new messages marked as read.
const REPEATABLE_METHODS: HttpMethod[] = ['get', 'put', 'delete'];

export class HttpConnection implements HttpClient {
  private readonly running = new Set<Operation>();
  private isInvalidated = false;
  /**
   * How long the latest answer to a reading request took. Others can take half a minute, such as a text by an agent.
   */
  private latency = 0;

  constructor(
    readonly baseUrl: string,
    private readonly config: HttpConfig,
  ) {}

  request(method: HttpMethod, path: string, options: RequestOptions = {}): Promise<HttpAnswer> {
    const operation = new Operation();
    return this.run(operation, async () => {
      const url = this.addressOf(path);
      const reads = method === 'get' || options.onlyReads;
      const isRepeatable = (reads || REPEATABLE_METHODS.includes(method)) && !options.noRetry;
      const attempt = async (place = 0) => {
        const patience = reads && isRepeatable ? PATIENCE.at(place) : undefined;
        const ownPatience = patience && Math.max(patience, 3 * this.latency);
        const answer = await this.send(operation, method, url, options, ownPatience);
        this.latency = reads ? answer.metrics.latency : this.latency;
        return answer;
      };

      operation.limitTo(this.config.resourceTimeout || RESOURCE_TIMEOUT);
      while (this.config.waitForConnectivity && !(await network.read()).isConnected) {
        await operation.pause(CONNECTIVITY_CHECK_INTERVAL);
      }
      return isRepeatable || options.mayWait
        ? repeatWhileRefused(attempt, {isRepeatable, pause: (ms) => operation.pause(ms)})
        : attempt();
    });
  }

  upload(path: string, localPath: string, options: UploadOptions): Transfer<UploadAnswer> {
    const {fileKey = 'files', data: fields = {}} = options.multipart;
    const send = async (request: Omit<FileRequest, 'localPath'>) => {
      const file = {...request, localPath: plainPath(localPath), fileKey, fields};
      const {status, body} = await repeatWhileRefused(() => driver.upload(file));
      return {code: status, data: parseBody(body)};
    };
    return this.transfer(path, options, send, (begin) => uploadInTurn(this.baseUrl, begin));
  }

  download(path: string, localPath: string, options: DownloadOptions): Transfer<unknown> {
    return this.transfer(path, options, async (request) => {
      // Downloads under another name, so that no half file stays behind and two downloads do not write into one.
      const folder = folderOf(plainPath(localPath));
      const partial = `${folder}/${uuidV4()}.part`;
      try {
        files.makeDir(folder);
        // Android's library may say nothing more of a cancelled download.
        request.signal.addEventListener('abort', () => files.remove(partial));
        await driver.download({...request, localPath: partial});
        if (request.signal.aborted) {
          throw new TransportError(CANCELLED);
        }
        if (await isForeignPage(partial, options.size)) {
          throw new TransportError('A page came in place of the file.');
        }
        files.move(partial, localPath);
      } finally {
        files.remove(partial);
      }
      return {code: 200};
    });
  }

  invalidate(): void {
    this.isInvalidated = true;
    this.cancelRunning();
  }

  private async send(
    operation: Operation,
    method: HttpMethod,
    url: string,
    options: RequestOptions,
    patience?: number,
  ) {
    const {body, headers: bodyHeaders} = encodeBody(options.body);
    const startTime = Date.now();
    const limit = operation.limitTo(options.timeoutInterval || this.config.requestTimeout || REQUEST_TIMEOUT);
    const {signal, release} = operation.startAttempt(patience, () => this.config.onSilence(this.baseUrl));
    // Sends no cookies: the token is enough, and a server that sees its cookie without the CSRF header may refuse.
    const response = await plainFetch(url, {
      method: method.toUpperCase(),
      headers: this.headersWith(bodyHeaders, options.headers),
      body,
      signal,
    }).finally(() => {
      limit.cancel();
      release();
    });
    const answer = await readAnswer(response, startTime, method === 'get' || options.onlyReads);
    rememberCookies(this.baseUrl, answer.headers);
    return answer;
  }

  private transfer<Answer extends {code: number}>(
    path: string,
    options: {headers: HttpHeaders; timeoutInterval?: number},
    work: (request: Omit<FileRequest, 'localPath'>) => Promise<Answer>,
    inTurn = (begin: () => Promise<Answer>) => begin(),
  ): Transfer<Answer> {
    const operation = new Operation();
    const begin = async (report: ProgressListener) => {
      if (operation.signal.aborted) {
        throw new TransportError(CANCELLED);
      }
      // The time limit begins only here: a transfer that waits for its turn is not silent.
      const noteProgress = operation.limitSilenceTo(options.timeoutInterval || RESOURCE_TIMEOUT);
      const attempt = async (signal: AbortSignal, noteOwnProgress: () => void) => {
        const request = {url: this.addressOf(path), headers: this.headersWith(options.headers), signal};
        await refuseRedirect(request);
        return work({
          ...request,
          onProgress: (bytes, total) => {
            if (this.running.has(operation)) {
              noteProgress();
              noteOwnProgress();
              report(total > 0 ? Math.min(bytes / total, 1) : 0, bytes);
            }
          },
        });
      };
      return inAttempts(TRANSFER_SILENCES, (silenceMs) => unlessSilent(silenceMs, attempt, operation.signal));
    };
    return startTransfer(
      (report) => this.run(operation, () => inTurn(() => begin(report))),
      () => operation.stop(CANCELLED),
    );
  }

  private async run<Answer extends UploadAnswer>(operation: Operation, work: () => Promise<Answer>): Promise<Answer> {
    if (this.isInvalidated) {
      throw new TransportError(CANCELLED);
    }
    this.running.add(operation);
    try {
      const answer = await operation.run(work);
      // Only the server's own refusals have an id. A proxy that wants a login of its own must not end the session.
      if (answer.code === HTTP_UNAUTHORIZED && isRecord(answer.data) && answer.data.id) {
        this.running.delete(operation);
        this.cancelRunning();
      }
      return answer;
    } catch (error) {
      const {message} = asTransportError(error);
      if (isCertificateFailure(message)) {
        this.config.onError({serverUrl: this.baseUrl, errorCode: INVALID_CERTIFICATE, errorDescription: message});
      }
      throw error;
    } finally {
      this.running.delete(operation);
    }
  }

  private cancelRunning() {
    this.running.forEach((operation) => operation.stop(CANCELLED));
  }

  private headersWith(...own: (HttpHeaders | undefined)[]): HttpHeaders {
    return mergeHeaders(this.config.headers, sessionAttributeHeaders(this.baseUrl), ...own);
  }

  /** The headers carry the session, so nothing goes to any address but the server's own. */
  private addressOf(path: string): string {
    const address = path.startsWith('/') ? this.baseUrl + path : path;
    if (!address.startsWith(`${this.baseUrl}/`)) {
      throw new TransportError('The address does not belong to this server.');
    }
    return address;
  }
}

/**
 * Whether a page has come in place of the file: something before the server can answer with one of its own, and call
 * that a success. The wanted file may also be a page, but then it has the wanted size.
 */
async function isForeignPage(path: string, wantedSize?: number): Promise<boolean> {
  const {size} = files.info(path);
  return size !== wantedSize && size < LONGEST_PAGE && /^\s*<(!doctype|html)/i.test(await files.readText(path));
}

/** A system transfer follows redirects to any host, with the shared secret. So a request first checks for one. */
async function refuseRedirect({url, headers, signal}: Pick<FileRequest, 'url' | 'headers' | 'signal'>) {
  if (redirectRule(headers) === 'error') {
    const looking = new AbortController();
    signal.addEventListener('abort', () => looking.abort());
    await plainFetch(url, {headers, signal: looking.signal});
    // Only this keeps a phone from loading the whole answer, even if nobody reads it.
    looking.abort();
  }
}
