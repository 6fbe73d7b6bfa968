import {waitFor} from '@testing-library/react-native';

import {control as alerts} from '@/platform/alerts/driver.sim';
import {control as links} from '@/platform/links/driver.sim';

import {tryOpenURL} from './open';

beforeEach(() => links.reset());

test.each([
  ['https://site.example/100%', true],
  ['mailto:data:@site.example', true],
  ['JAVASCRIPT:alert(1)', false],
  [' java\tscript:x', false],
  ['%6Aava%u0073cript%3Ax%', false],
  ['data:text/html,x', false],
])('%p reaches the system: %p', async (url, isOpened) => {
  const outcome = await new Promise((resolve) =>
    tryOpenURL(
      url,
      () => resolve(false),
      () => resolve(true),
    ),
  );
  expect(outcome).toBe(isOpened);
  expect(links.opened).toEqual(isOpened ? [url] : []);
});

test('an address that a browser opens only at a press gets a button for it', async () => {
  links.needsPress = true;
  const opened = new Promise<void>((resolve) => tryOpenURL('https://site.example/form', undefined, resolve));
  await waitFor(() => expect(alerts.current()?.message).toBe('site.example/form'));
  expect(links.opened).toEqual([]);
  alerts.press('Open');
  await opened;
  expect(links.opened).toEqual(['https://site.example/form']);
});
