import type {Transfer} from './transfer';

export type HttpHeaders = Record<string, string>;

export type HttpMethod = 'get' | 'put' | 'post' | 'patch' | 'delete';

export interface HttpConfig {
  headers: HttpHeaders;

  /** Milliseconds until an answer begins. */
  requestTimeout?: number;

  /** Milliseconds for a whole request, with its waits and retries. */
  resourceTimeout?: number;
  waitForConnectivity: boolean;

  /** Trouble with certificates. The request that met it fails as well. */
  onError(error: CertificateError): void;

  /** A GET has stayed without an answer for seconds, and is sent anew. The line may have died. */
  onSilence(serverUrl: string): void;
}

export type CertificateError = {serverUrl: string; errorCode: number; errorDescription: string};

export type RequestOptions = {
  /** For this request only; they replace the client's own of the same name. */
  headers?: HttpHeaders;
  body?: unknown;
  timeoutInterval?: number;
  noRetry?: boolean;

  /** For a POST that changes nothing. It is repeated like a GET. */
  onlyReads?: boolean;

  /** For a POST that may come some seconds late. It is repeated if the server refuses it as one too many. */
  mayWait?: boolean;
};

export type UploadOptions = {
  method: 'POST';
  multipart: {fileKey?: string; data?: Record<string, string>};
  headers: HttpHeaders;

  /** Ignored: the file always goes whole, since the server would store its tail as the file. */
  skipBytes: number;

  /** Milliseconds without any progress. */
  timeoutInterval?: number;
};

/** An upload also resolves when the server refuses it: the caller checks the status. */
export type UploadAnswer = {code: number; data?: unknown};

export type DownloadOptions = {
  /** The client's headers must be passed, because they contain the session's token. */
  headers: HttpHeaders;
  timeoutInterval: number;

  /** The file's size, if it is known. */
  size?: number;
};

/** A refused status resolves; only a failed transport rejects, and a refused download. */
export interface HttpClient {
  readonly baseUrl: string;
  request(method: HttpMethod, path: string, options?: RequestOptions): Promise<HttpAnswer>;
  upload(path: string, localPath: string, options: UploadOptions): Transfer<UploadAnswer>;
  download(path: string, localPath: string, options: DownloadOptions): Transfer<unknown>;

  /** Cancels what runs and refuses what comes: a late answer could store the token of a signed-out server again. */
  invalidate(): void;
}

/** Bytes and milliseconds. */
export type RequestMetrics = {
  size: number;
  compressedSize: number;
  latency: number;
  startTime: number;
  endTime: number;
};

/** The names of its headers are in lower case. */
export type HttpAnswer = {ok: boolean; code: number; data: unknown; headers: HttpHeaders; metrics: RequestMetrics};

export type FileRequest = {
  url: string;
  headers: HttpHeaders;
  localPath: string;
  signal: AbortSignal;
  onProgress: (bytes: number, total: number) => void;
};

export type HttpDriver = {
  fetch: typeof fetch;

  /** Whether `redirect: 'manual'` hands over a redirect with its target, which a browser keeps from pages. */
  showsRedirects: boolean;
  /** The text of an answer, which may be cut when it has more bytes. */
  readText(response: Response, maxBytes: number): Promise<{text: string; isWhole: boolean}>;
  upload(
    request: FileRequest & {fileKey: string; fields: Record<string, string>},
  ): Promise<{status: number; body: string; headers?: HttpHeaders}>;

  /** Rejects when the server refuses. */
  download(request: FileRequest): Promise<void>;
};
