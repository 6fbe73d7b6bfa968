import {type ChatServer, startChatServer} from '@chat_server/server';

import {Client} from '@/client/rest';
import {createHttpClient} from '@/platform/http';
import {getServerError} from '@/utils/errors';

/** A call, and what must reach the server. A header that is `undefined` here must be missing. */
type RequestCase = [
  call: (client: Client) => Promise<unknown>,
  request: string | RegExp,
  body?: unknown,
  headers?: Record<string, string | undefined>,
];

const NO_ROUTE_OR_CRASH = ['api.context.404.app_error', 'api.context.internal.app_error'];

export function clientOf(serverUrl: string, token?: string, csrfToken?: string, preauthSecret?: string): Client {
  const http = createHttpClient(serverUrl, {
    headers: {},
    waitForConnectivity: false,
    onError: jest.fn(),
    onSilence: jest.fn(),
  });
  return new Client(http, token, csrfToken, preauthSecret);
}

/**
 * Makes a test of each case: exactly this request is sent, and the practice server has a route for it unless `isServed`
 * is off. The ids are made up, so the route may refuse them. Returns the server and a client for other tests.
 */
export function testRequests(cases: RequestCase[], {isServed = true} = {}) {
  const practice = {} as {server: ChatServer; client: Client};

  beforeAll(async () => {
    practice.server = await startChatServer();
  });
  beforeEach(() => {
    practice.server.reset();
    practice.client = clientOf(practice.server.url, practice.server.tokenFor('alice'));
  });
  afterAll(() => practice.server.close());

  for (const [call, request, body, headers = {}] of cases) {
    test(String(request), async () => {
      const refusal = await call(practice.client).then(() => undefined, getServerError);

      expect(practice.server.received).toHaveLength(1);
      const [sent] = practice.server.received;
      expect(`${sent.method} ${sent.url}`).toEqual(
        typeof request === 'string' ? request : expect.stringMatching(request),
      );
      expect(sent.bytes.length ? JSON.parse(sent.bytes.toString()) : undefined).toEqual(body);
      expect(Object.keys(headers).map((name) => sent.headers[name])).toEqual(Object.values(headers));
      if (isServed) {
        expect(NO_ROUTE_OR_CRASH).not.toContain(refusal);
      }
    });
  }
  return practice;
}
