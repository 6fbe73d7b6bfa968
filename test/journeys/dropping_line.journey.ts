import type {ReceivedRequest} from '@chat_server/http/request';
import type {ChatServer} from '@chat_server/server';
import {callApp} from '@test/browser/app';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {onServer, startServer, visit} from './kit';

const SEND = /^POST \/api\/v4\/posts$/;
const PER_ROUND = 50;
const PATIENTLY = {pauseMs: 400, times: 100};

const listOf = (page: Page) => callApp<Array<{text: string; isSent: boolean}>>(page, 'messages', 'channel');

/** Each round fails for other messages, so that a second try gets through. */
function spoilLine(server: ChatServer, round: number) {
  const sendsEvery = (period: number) => (request: ReceivedRequest) =>
    Number(/"message":"(\d+)"/.exec(String(request.bytes))?.[1]) % period === round % period;
  server.reset();
  server.answerWith(502, ({method}) => method === 'GET' && server.requests.length % 7 === 0);
  server.drop(sendsEvery(17));
  server.loseAnswer(sendsEvery(13));
  server.loseNextEvent();
}

test.each([
  // One answer of a server holds no more than a thousand changes, and this takes less than a minute.
  {total: 900, kind: 'takes a repeat for a new message', keepsPendingIds: false},
  {total: 200, kind: 'knows a repeat', keepsPendingIds: true},
])(
  '$total messages cross a dropping line once each, to a server that $kind',
  async ({total, keepsPendingIds}) => {
    const server = await startServer();
    server.state.keepsPendingIds = keepsPendingIds;
    const pages = await Promise.all(['alice', 'bob'].map((as) => visit(server, {as, in: 'channel'})));
    const written: string[] = [];

    async function write(page: Page) {
      const texts = Array.from({length: PER_ROUND}, (_, place) => String(written.length + place));
      written.push(...texts);
      await callApp(page, 'send', 'channel', texts);
      await eventually(async () => {
        const list = await listOf(page);
        expect(list.map(({text}) => text)).toEqual(expect.arrayContaining(texts));
      }, PATIENTLY);
    }

    async function expectNoneToldWrongly(page: Page) {
      const toldAsSent = (await listOf(page)).filter(({isSent}) => isSent);
      const arrived = new Set(onServer(server));
      expect(toldAsSent.filter(({text}) => !arrived.has(text))).toEqual([]);
    }

    for (let round = 0; written.length < total; round++) {
      spoilLine(server, round);
      const reloading = round % 5 === 1 ? pages[round % 2] : undefined;
      const release = reloading && server.stall(SEND, {times: 3});
      await Promise.all(pages.map(write));
      server.dropSockets({forget: round % 2 === 0});
      await reloading?.reload();
      release?.();
      await Promise.all(pages.map(expectNoneToldWrongly));
      await Promise.all(pages.map((page) => callApp(page, 'retryFailed', 'channel')));
    }

    server.reset();
    written.sort();
    for (const page of pages) {
      await eventually(async () => {
        await callApp(page, 'retryFailed', 'channel');
        expect((await listOf(page)).filter(({isSent}) => !isSent)).toEqual([]);
      }, PATIENTLY);
    }
    expect(onServer(server).sort()).toEqual(written);
    for (const page of pages) {
      await eventually(
        async () => expect((await listOf(page)).map(({text}) => text).sort()).toEqual(written),
        PATIENTLY,
      );
    }
  },
  480_000,
);
