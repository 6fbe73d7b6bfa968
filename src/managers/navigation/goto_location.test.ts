import {signedInServer} from '@test/signed_in_server';

import {control as alerts} from '@/platform/alerts/driver.sim';
import {control as links} from '@/platform/links/driver.sim';
import {getIntlShape} from '@/utils/intl';
import {delay} from '@/utils/promises';

import {handleGotoLocation} from './goto_location';

afterEach(() => [alerts, links].forEach((control) => control.reset()));

test.each([
  ['/plugins/tasks/connect', (serverUrl: string) => [`${serverUrl}/plugins/tasks/connect`], undefined],
  ['//site.example/', () => ['//site.example/'], undefined],
  ['https://site.example/', () => ['https://site.example/'], undefined],
  ['javascript:alert(1)', () => [], 'The link could not be found on this server.'],
])('an answer leads to %s', async (location, opened, alert) => {
  const {serverUrl} = await signedInServer();
  await handleGotoLocation(serverUrl, getIntlShape('en'), location);
  await delay(0);
  expect(links.opened).toEqual(opened(serverUrl));
  expect(alerts.current()?.message).toBe(alert);
});
