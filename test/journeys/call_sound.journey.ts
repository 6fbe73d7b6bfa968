import '@chat_server/calls/media_peer';
import {callApp} from '@test/browser/app';
import {eventually} from '@test/eventually';
import type {Page} from 'playwright-core';

import {startServer, visit} from './kit';

// What the page opens, of which only the browser itself knows whether it works.
const WATCH_MEDIA = `
  const capture = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
  const Connection = RTCPeerConnection;
  var microphones = [], connections = [];
  navigator.mediaDevices.getUserMedia = (wanted) => capture(wanted).then((stream) => {
    microphones.push(...stream.getTracks());
    return stream;
  });
  RTCPeerConnection = function (config) {
    const connection = new Connection(config);
    connections.push(connection);
    return connection;
  };`;

const HEARD_ENERGY = `(async () => {
  const reports = await Promise.all(connections.map((connection) => connection.getStats()));
  return reports
    .flatMap((report) => [...report.values()])
    .reduce((sum, {type, totalAudioEnergy}) => sum + (type === 'inbound-rtp' ? totalAudioEnergy : 0), 0);
})()`;

const onEach = <Answer>(pages: Page[], script: string) =>
  Promise.all(pages.map((page) => page.evaluate<Answer>(script)));

test('two people hear each other, also after the line was lost, and their microphones close behind them', async () => {
  const server = await startServer();
  const pages = [await visit(server, {as: 'alice'}), await visit(server, {as: 'bob'})];
  await onEach(pages, WATCH_MEDIA);
  const hearMore = async () => {
    const before = await onEach<number>(pages, HEARD_ENERGY);
    await eventually(async () => {
      const now = await onEach<number>(pages, HEARD_ENERGY);
      now.forEach((energy, side) => expect(energy).toBeGreaterThan(before[side]));
    });
  };

  await Promise.all(pages.map((page) => callApp(page, 'speakInCall', 'channel')));
  await hearMore();

  server.dropSockets();
  await eventually(() => expect(JSON.stringify(server.frames)).toContain('_reconnect'));
  await hearMore();
  expect(Object.keys(server.state.calls.get('channel')?.sessions ?? {})).toHaveLength(2);

  await Promise.all(pages.map((page) => callApp(page, 'leaveCall')));
  expect(await onEach(pages, 'microphones.map(({readyState}) => readyState)')).toEqual([['ended'], ['ended']]);
  await eventually(() => expect(server.state.calls.size).toBe(0));
});
