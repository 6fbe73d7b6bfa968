import {stopClock} from '@test/clock';
import {type ScriptedServer, startScriptedServer} from '@test/scripted_server';

import {NetworkManager} from '@/client/network_manager';
import {NetworkRequestMetrics} from '@/client/request_group_report';
import {MINUTE} from '@/constants/durations';
import {DatabaseManager} from '@/database/manager';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getConfigValue} from '@/database/queries/config';
import {testDevice} from '@/platform/testing';
import type {PerformanceReport} from '@/types/performance';

import {PerformanceMetricsManagerSingleton} from './performance_metrics';

let server: ScriptedServer;
let metrics: PerformanceMetricsManagerSingleton;

beforeAll(() => DatabaseManager.init([]));
beforeEach(async () => {
  testDevice.reset();
  server = await startScriptedServer();
  await NetworkManager.createClient(server.url, 'token');
  await DatabaseManager.createServerDatabase({config: {dbName: server.url, serverUrl: server.url}});
  await enableMetrics('true');
  metrics = new PerformanceMetricsManagerSingleton();
  stopClock();
});
afterEach(() => {
  jest.useRealTimers();
  return server.stop();
});

function enableMetrics(value: string) {
  const {operator} = getServerDatabaseAndOperator(server.url);
  return operator.handleConfigs({
    configs: [{id: 'EnableClientMetrics', value}],
    configsToDelete: [],
    prepareRecordsOnly: false,
  });
}

function collect(value: number) {
  metrics.collectNetworkRequestData(NetworkRequestMetrics.Latency, value, {serverUrl: server.url, groupLabel: 'Login'});
}

async function nextReport(): Promise<PerformanceReport> {
  await server.nextRequest();
  return JSON.parse(server.received[server.received.length - 1].body);
}

test('a full batch goes at once, and the next sample a minute after it was taken', async () => {
  const now = Date.now();
  Array.from({length: 101}, (_, value) => collect(value));
  expect((await nextReport()).histograms).toHaveLength(100);

  jest.advanceTimersByTime(MINUTE);
  expect(await nextReport()).toEqual({
    version: '0.1.0',
    labels: {platform: 'android', agent: 'rnapp'},
    start: now,
    end: now + 1,
    counters: [],
    histograms: [
      {metric: 'mobile_network_requests_latency', value: 100, timestamp: now, label: {network_request_group: 'Login'}},
    ],
  });
});

test('the load counts once and for its target, switches by their marks, and leaving the app sends them', async () => {
  metrics.init();
  metrics.setLoadTarget('CHANNEL');
  metrics.finishLoad('HOME', server.url);
  metrics.endMetric('mobile_team_switch', server.url);
  metrics.startMetric('mobile_team_switch');
  metrics.startMetric('mobile_channel_switch');
  jest.advanceTimersByTime(30);
  metrics.mark('mobile_channel_switch');
  jest.advanceTimersByTime(70);
  metrics.endMetric('mobile_team_switch', server.url);
  metrics.endMetric('mobile_channel_switch', server.url);
  metrics.finishLoad('CHANNEL', server.url);
  metrics.finishLoad('CHANNEL', server.url);

  testDevice.appState.set('inactive');
  expect((await nextReport()).histograms).toMatchObject([
    {metric: 'mobile_team_switch', value: 100},
    {metric: 'mobile_channel_switch', value: 30},
    {metric: 'mobile_load'},
  ]);
});

test('samples are dropped while the server does not want them', async () => {
  await enableMetrics('false');
  collect(1);
  jest.advanceTimersByTime(MINUTE);
  await getConfigValue(getServerDatabaseAndOperator(server.url).database, 'EnableClientMetrics');

  await enableMetrics('true');
  collect(2);
  jest.advanceTimersByTime(MINUTE);
  expect((await nextReport()).histograms).toMatchObject([{value: 2}]);
});
